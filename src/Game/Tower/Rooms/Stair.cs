namespace Script.UI.BabelTowers;

/// <summary>The way to another floor, which appears when a boss has fallen.</summary>
[StoredName("TowerStair")]
public sealed partial class Stair : Component, IContactStay
{
    /// <summary>Lets a player who stands where the stairs appear see them, and step aside for the supplies.</summary>
    const float _secondsToOpen = 1.2f;

    public enum StairType { Up, Down }

    [Stored] StairType _type;
    RoomInfo _roomInfo = null!;
    double _opensAt;

    public void Initialize(RoomInfo info) => _roomInfo = info;

    public void OnContactStay(Contact contact)
    {
        if (World.Clock.SceneTime < _opensAt || Player.Living(contact) is not { } player) return;
        BabelTower.Current.Jump(player, _roomInfo.Floor.FloorId + (_type == StairType.Up ? 1 : -1));
    }

    protected override void OnCreate() => Object.Classify(Actor.PropTag);
    protected override void OnWake() => _opensAt = World.Clock.SceneTime + _secondsToOpen;
}
