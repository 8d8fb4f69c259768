namespace Script.UI.BabelTowers;

/// <summary>Connects the banner's clips and its return button to the run.</summary>
public sealed partial class BabelBanner : Component
{
    [Stored] Button _returnBtn;

    protected override void OnCreate() => _returnBtn.Clicked.Add(static () =>
    {
        var player = BabelTower.Current.Player;
        player.RoomInfo!.Room.OnActorDead(player);
    });

    [ClipCall]
    void ShowBattleOverAnim() => BabelTower.Current.BabelUI.ShowBattleOverAnim();
}

/// <summary>The ways out of the tower: its button gives up.</summary>
public sealed class BabelAniControl : Component
{
    public void GameOverToDiary() => BabelTower.GameEnd(true);

    protected override void OnCreate() => Get<Button>()!.Clicked.Add(static () => BabelTower.GameEnd(false));
}
