namespace Kelvarin.Game.Pinball;

/// <summary>Opens the candy shop for a ball that enters. A ball that the dialog froze inside doesn't enter again.</summary>
[StoredName("PinballShop")]
public sealed partial class Shop : TablePiece
{
    readonly ActionAwaiter _uiClose = new();

    protected override void OnBallEnter(Ball ball) => Round.Panel.DisplayStore(_uiClose);
}

public enum DoorType { Front, Back }

/// <summary>The door bell at one end of the shop's lane.</summary>
public sealed partial class ShopDoor : TablePiece
{
    [Stored] DoorType _type;

    protected override void OnBallEnter(Ball ball) => Play(_type == DoorType.Front ? Cfg.EnterShop : Cfg.OutShop);
}
