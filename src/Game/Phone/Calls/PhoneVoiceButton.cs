namespace Kelvarin.Game;

/// <summary>The button to hold while talking. It fills up, and lets go by itself when the longest recording is reached.</summary>
public sealed partial class PhoneVoiceButton : Component, IPointerDown, IPointerUp
{
    [Stored] Image _processImg;

    /// <summary>The longest recording in seconds.</summary>
    [Stored] float _recordTime = VoiceMessage.MaxSeconds;

    Action _start = static () => { }, _stop = static () => { }, _cancel = static () => { };
    bool _isHeld;

    /// <param name="cancel">Called instead of <paramref name="stop"/> when the press was broken off.</param>
    public void Initialize(Action start, Action stop, Action cancel) => (_start, _stop, _cancel) = (start, stop, cancel);

    public void OnPointerDown(PointerEvent e)
    {
        Clear();
        _isHeld = true;
        _processImg.FillTo(1, _recordTime).Ease(Ease.Linear).OnComplete(Stop);
        _start();
    }

    public void OnPointerUp(PointerEvent e)
    {
        if (!_isHeld) return;
        Clear();
        (e.IsCancelled ? _cancel : _stop)();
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
