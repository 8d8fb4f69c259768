namespace Script.UI.BabelTowers;

/// <summary>The way to another floor, which appears when a boss has fallen.</summary>
[StoredName("TowerStair")]
public sealed partial class Stair : Component, IContactBegin
{
    public enum StairType { Up, Down }

    [Stored] StairType _type;
    RoomInfo _roomInfo = null!;

    public void Initialize(RoomInfo info) => _roomInfo = info;

    public void OnContactBegin(Contact contact)
    {
        if (Player.Living(contact) is not { } player) return;
        BabelTower.Current.Jump(player, _roomInfo.Floor.FloorId + (_type == StairType.Up ? 1 : -1));
    }

    protected override void OnCreate() => Object.Classify(Actor.PropTag);
}
