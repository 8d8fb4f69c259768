namespace Kelvarin.Game;

/// <summary>The shop door flashes, and the shopkeeper calls from behind it.</summary>
[Child<Image>(0)]
public partial class BuyInteraction : RoomEffect
{
    const float Duration = 3.2f;
    const int Flashes = 60;

    Image _bubbleImg = null!;
    Tween _bubbleTween;

    public BuyInteraction Initialize()
    {
        _bubbleImg = Transform.GetChildComponent<Image>(0)!;
        Keep(_img.FadeTo(0.3f, Duration).Ease(Ease.OutFlash, Flashes, fade: 1));
        _bubbleTween = _bubbleImg.FadeTo(0, Duration).Ease(Ease.InExpo).OnComplete(HideBubble).KeepAlive().Pause();
        return this;
    }

    public void ShowFlash() => Show();

    /// <summary>Shows the speech bubble and plays its voice, unless the bubble is showing.</summary>
    public void ShowBubble()
    {
        if (_bubbleTween.IsPlaying) return;
        _bubbleImg.Object.IsActive = true;
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Helper.getCfg<HomePageCfg>(AssetRoot).BuyInteractVoice);
        _bubbleTween.Restart();
    }

    void HideBubble() => _bubbleImg.Object.IsActive = false;
}
