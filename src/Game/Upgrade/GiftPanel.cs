namespace Kelvarin.Game;

/// <summary>Presents a gift that comes with a level. Its template supplies the picture and the texts.</summary>
public partial class GiftPanel : Component
{
    [Stored] public Image GiftIcon;
    [Stored] public Label GiftDes, GiftName;
    [Stored] public Button ConfirmBt;

    protected override void OnCreate() => ConfirmBt.Clicked.Add(() => Object.IsActive = false);

    /// <summary>Shows the panel until the player confirms.</summary>
    public void Init() => Object.IsActive = true;
}
