using NetMsg.Hatch;

namespace Kelvarin.Game;

/// <summary>
/// Scans an egg's DNA and reveals the element of each slot. It blocks the back key until the player confirms, and goes on while a call
/// covers it.
/// </summary>
public partial class AnalysisAnimation : Frame
{
    /// <summary>The bounds of each slot's start delay, in seconds.</summary>
    const float _randomMinValue = 0, _randomMaxValue = 1.5f;

    [Stored] public TweenAnimation ScanTween;
    [Stored] public DNAAnimation[] DNAAnims = [];
    [Stored] public AwaitableButton SureButton;
    [Stored] Label _desc;
    [Stored] Image _scanImg, _eggImg;
    [Stored] string _doneText = "";

    List<EggType> _slotCfgIds = [];

    public override bool PushToStack => false;

    protected override void OnCreate() => ScanTween.OnComplete.Add(ScanAnimStop);

    /// <summary>Returns when the player has confirmed.</summary>
    public async CoroutineTask DisPlay(EggItem item)
    {
        _slotCfgIds = item.EggInfo.Slot;
        _eggImg.Sprite = item.EggIcon.Sprite;
        Show();
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Helper.getCfg<EggCfgs>(AssetRoot).AnalysisAnimAudio);
        await SureButton;
        Hide();
    }

    public override void Show()
    {
        base.Show();
        _desc.Text = Helper.getCfg<StringCfg>(AssetRoot).EggAnalysisDesc;
        _scanImg.Color = _scanImg.Color with { A = 1 };
        SureButton.Object.IsActive = false;
        foreach (var slot in DNAAnims) slot.Hide();
        ScanTween.Object.IsActive = true;
        ScanTween.Restart();
    }

    public void ScanAnimStop() => _scanImg.FadeTo(0.1f, 0.5f).OnComplete(PlayDnaAnim);

    /// <summary>Starts each slot's search after a random delay. The one that starts last shows the button.</summary>
    public void PlayDnaAnim()
    {
        ScanTween.Object.IsActive = false;
        DNAAnimation? last = null;
        float longest = 0;
        foreach (var (animation, slot) in DNAAnims.Zip(_slotCfgIds))
        {
            float delay = World.Random.Range(_randomMinValue, _randomMaxValue);
            animation.Display(delay, slot);
            if (delay >= longest) (last, longest) = (animation, delay);
        }
        if (last is null) Finish();
        else last.OnComplete(Finish);
    }

    void Finish()
    {
        _desc.Text = _doneText;
        SureButton.Object.IsActive = true;
    }
}
