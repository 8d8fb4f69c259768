using NetMsg.Card;

namespace Kelvarin.Game;

// The controls of the skin draw.
partial class GalleryPanel
{
    const float PulseScale = 1.5f, PulseTime = 0.5f, TurnAngle = -45, TurnTime = 1 / 6f;

    [Stored] Button _poolBtn, _drawBtn;
    [Stored] Label _poolNameText, _drawRatioText, _leftTimesText;

    /// <summary>Pulses while draws are left. Its picture looks the same after each turn.</summary>
    [Stored] Transform _leftTimesEffect;
    [Stored] DrawSkinPoolPanel _drawSkinPoolPanel;

    DrawSkinAnimPanel? _drawSkinAnimPanel;
    Tween _hasTimesScaleTwner;

    /// <summary>Shows the pool in use, what it can give, and the draws that are left.</summary>
    public async void RefreshDrawSkin()
    {
        var pool = Manager.DuelCfg.SkinPools[await Cards.GetCurrentSkinPool().While(this)];
        bool isComplete = Array.TrueForAll(pool.Skins, Cards.OwnsSkin);
        (_poolNameText.Text, _drawRatioText.Text) = (pool.PoolName, isComplete ? Manager.DuelCfg.DrawPoolComplete : pool.DrawRatio);
        int draws = await Cards.GetDrawSkinLeftTimes().While(this);
        _leftTimesText.Text = $"{draws}";
        _leftTimesEffect.Object.IsActive = draws > 0;
        if (draws > 0 && !_hasTimesScaleTwner.Exists) StartPulse();
        else if (draws <= 0) _hasTimesScaleTwner.Kill();
    }

    void StartPulse()
    {
        _leftTimesEffect.LocalScale = Vector3.One;
        _hasTimesScaleTwner = this.Sequence()
            .Append(_leftTimesEffect.ScaleTo(PulseScale, PulseTime).Ease(Ease.InQuad).BackAndForth(2))
            .Append(_leftTimesEffect.TurnBy(new Vector3(0, 0, TurnAngle), TurnTime))
            .Wait(TurnTime)
            .Repeat();
    }

    public void OnSkinPoolClick() => _drawSkinPoolPanel.Show();

    public async void OnDrawSkinClick()
    {
        var pick = await Cards.PickSkin().While(this);
        if (pick.Result is PickSkinResult.NoTimes or PickSkinResult.LevelLimit)
        {
            FlyTip.Refuse(pick.Result == PickSkinResult.NoTimes ? Manager.DuelCfg.DrawNoTimes : Manager.DuelCfg.DrawLevelLimit);
            return;
        }
        _drawSkinAnimPanel ??= this.Instantiate<DrawSkinAnimPanel>(Object.Parent);
        _drawSkinAnimPanel.Display(pick);
        RefreshDrawSkin();
        RefreshNewSkinSymbol();
        // The new skin may belong to the selected card.
        OnSkinCardSelceted(_lastSelectCardId, Cards.HasNewSkin(_lastSelectCardId));
    }
}
