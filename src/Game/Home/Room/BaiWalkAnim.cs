namespace Kelvarin.Game;

/// <summary>The teacher, who walks step by step from the left to the shop door at x = 0.</summary>
public partial class BaiWalkAnim : Component
{
    const float _moveDistance = 80, _duration = 1.8f, _predicateDistance = 10;

    const string StepSound = "room_steps";

    FrameAnimation _walkAnim = null!;
    Image _img = null!;
    Action _action = null!;

    RectTransform Rect => Object.Rect!;

    /// <summary>Also true beyond the door, where a long frame can carry her.</summary>
    bool HasArrived => Rect.AnchoredPosition.X >= -_predicateDistance;

    /// <param name="action">Called when she has arrived and faded out.</param>
    public BaiWalkAnim Initialize(Action action)
    {
        _walkAnim = Get<FrameAnimation>()!;
        _img = Get<Image>()!;
        _img.Color = Color.White;
        _action = action;
        return this;
    }

    /// <summary>The frame animation clears the image when it wakes, which is later if she was created hidden.</summary>
    protected override void OnWake() => Get<Image>()!.Color = Color.White;

    /// <summary>Takes one step, unless she is walking or has arrived.</summary>
    public void PlayWalkAnim()
    {
        if (Rect.IsTweening || HasArrived) return;
        Rect.MoveXTo(Rect.AnchoredPosition.X + _moveDistance, _duration)
            .Ease(Ease.InOutSine)
            .OnStart(BeginStep)
            .OnUpdate(CheckReachDest)
            .OnComplete(_walkAnim.Pause);
    }

    void BeginStep()
    {
        _walkAnim.Play();
        AudioManager.PlayNoWait(AudioChannelType.Foreground, StepSound);
    }

    public void CheckReachDest()
    {
        if (!HasArrived) return;
        _walkAnim.Pause();
        Rect.KillTweens();
        _img.FadeTo(0, 1).Ease(Ease.InExpo).OnComplete(_action);
    }
}
