namespace Kelvarin.Game;

/// <summary>
/// In a scene that no call and no invitation may interrupt, such as a duel: the player counts as busy, also while the phone lies over it.
/// </summary>
public sealed partial class BusyScene : Component
{
    protected override void OnEnable() => Player.IsInBusyScene = true;
    protected override void OnDisable() => Player.IsInBusyScene = false;
}
