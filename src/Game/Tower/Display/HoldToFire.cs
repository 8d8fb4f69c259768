namespace Script.UI.BabelTowers;

/// <summary>On the action key: keeps the player's weapon firing while the key is held, unless the press picked something up.</summary>
public sealed class HoldToFire : Component, IPointerDown, IPointerUp
{
    bool _isHeld;

    public void OnPointerDown(PointerEvent e) => _isHeld = BabelTower.Instance?.Player is { Touched.KeyOwner: null };
    public void OnPointerUp(PointerEvent e) => _isHeld = false;

    protected override void OnDisable() => _isHeld = false;

    protected override void OnFrame()
    {
        if (_isHeld && BabelTower.Instance is { IsWon: false, Player: { CurWeapon.CanShot: true } player }) player.Shot();
    }
}
