namespace Kelvarin.Game;

/// <summary>The button to hold while talking. It fills up, and lets go by itself when the longest recording is reached.</summary>
public sealed partial class PhoneVoiceButton : Component, IPointerDown, IPointerUp
{
    [Stored] Image _processImg;

    /// <summary>The longest recording in seconds.</summary>
    [Stored] float _recordTime = VoiceMessage.MaxSeconds;

    Action _start = static () => { }, _stop = static () => { };
    bool _isHeld;

    public void Initialize(Action start, Action stop) => (_start, _stop) = (start, stop);

    public void OnPointerDown(PointerEvent e)
    {
        Clear();
        _isHeld = true;
        _processImg.FillTo(1, _recordTime).Ease(Ease.Linear).OnComplete(Stop);
        _start();
    }

    public void OnPointerUp(PointerEvent e)
    {
        if (_isHeld) Stop();
    }

    protected override void OnEnable() => Clear();
    protected override void OnDisable() => Clear();

    void Stop()
    {
        Clear();
        _stop();
    }

    void Clear()
    {
        _isHeld = false;
        _processImg.KillTweens();
        _processImg.FillAmount = 0;
    }
}
