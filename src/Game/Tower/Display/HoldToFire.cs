namespace Script.UI.BabelTowers;

/// <summary>
/// On the action key: keeps the player's weapon firing while the key is held, unless the press picked something up. A mouse can't hold
/// both the stick and the key, so while it steers, the weapon fires by itself at a monster that it can hit.
/// </summary>
public sealed class HoldToFire : Component, IPointerDown, IPointerUp
{
    bool _isHeld;

    public void OnPointerDown(PointerEvent e) => _isHeld = BabelTower.Instance?.Player is { Touched.KeyOwner: null };
    public void OnPointerUp(PointerEvent e) => _isHeld = false;

    protected override void OnDisable() => _isHeld = false;

    protected override void OnFrame()
    {
        if (BabelTower.Instance is not { IsWon: false, Player: { CurWeapon.CanShot: true } player }) return;
        if (_isHeld || JoyStick.Instance is { IsHeldByMouse: true } && CanHitTarget(player)) player.Shot();
    }

    static bool CanHitTarget(Player player) =>
        player.FacingTarget is { IsAlive: true } target
        && player.DistanceTo(target) <= player.CurWeapon!.Reach
        && BabelTower.Current.IsInSight(player.Position, target.Position);
}
