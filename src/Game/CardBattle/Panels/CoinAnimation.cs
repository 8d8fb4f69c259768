namespace Kelvarin.Game;

/// <summary>The coin toss that shows who moves first. Its first child is the coin and its second the verdict.</summary>
[Child<FrameAnimation>(0), Child<Image>(1)]
public sealed partial class CoinAnimation : AssetNodeWidget
{
    /// <summary>The frames of the coin's sequence that show its two faces.</summary>
    const int _coinSideOffensive = 0, _coinSideDeffensive = 4;

    [Stored] float _coinScale, _coinScaleTime, _offensiveShowTime;
    [Stored] Label _verdictText;
    [Stored, Sound] string _tossAudio = "", _landAudio = "";

    /// <param name="offensive">The player who moves first.</param>
    /// <param name="callBack">Called when the toss has been shown.</param>
    public async void Display(long offensive, Action? callBack)
    {
        bool isOffensive = offensive == CardBattleManager.Agent.ViewTargetId;
        Object.IsActive = true;
        await Toss(isOffensive ? _coinSideOffensive : _coinSideDeffensive);
        await Announce(isOffensive);
        Object.IsActive = false;
        callBack?.Invoke();
    }

    async CoroutineTask Toss(int side)
    {
        var coin = this.GetChildComponent<Image>(0)!;
        var frames = coin.Get<FrameAnimation>()!;
        var landed = new AsyncCompletedWaiter(1);
        coin.Object.IsActive = true;
        frames.Play(landed.Signal);
        AudioManager.PlayNoWait(AudioChannelType.Foreground, _tossAudio);
        await landed;
        coin.Sprite = Helper.getCfg<FrameAnimationCfg>(frames.AnimationName, AssetRoot).Sprites[side].LoadSprite(AssetRoot);
        AudioManager.PlayNoWait(AudioChannelType.Foreground, _landAudio);
        await coin.Transform.ScaleTo(_coinScale, _coinScaleTime).Ease(Ease.OutQuart).WaitForCompletion();
        coin.Object.IsActive = false;
        coin.Transform.LocalScale = Vector3.One;
    }

    async CoroutineTask Announce(bool isOffensive)
    {
        var manager = CardBattleManager.Current;
        var verdict = this.GetChildComponent<Image>(1)!;
        verdict.Sprite = manager.CardBatCfg.OffensiveHands[isOffensive ? 1 : 0].LoadSprite(AssetRoot);
        _verdictText.Text = isOffensive ? manager.StrCfg.BattleViewerFirst : manager.StrCfg.BattleEnemyFirst;
        verdict.Object.IsActive = true;
        await this.Delay(_offensiveShowTime);
        verdict.Object.IsActive = false;
    }
}
