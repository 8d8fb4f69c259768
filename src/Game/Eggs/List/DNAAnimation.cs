using NetMsg.Hatch;

namespace Kelvarin.Game;

/// <summary>One slot in the <see cref="AnalysisAnimation"/>: a mark searches the helix, settles, and names the slot's element.</summary>
public partial class DNAAnimation : Widget
{
    const int Rounds = 2;

    [Stored] public RectTransform DnaRectTrans;

    /// <summary>The mark's stops; it settles on the last one.</summary>
    [Stored] public Vector2[] MovePoints = [];
    [Stored] public SceneObject LineGo;
    [Stored] public Image PropertyImg;

    /// <summary>Seconds for one move, and for one half of a pulse.</summary>
    [Stored] public float AnimTime;
    [Stored] public float ScaleValue;
    [Stored] public int LoopCount;

    int _index;
    Tween _DnaScaneTween;
    Action? _onComplete;

    protected override void OnCreate() => _DnaScaneTween = DnaRectTrans.ScaleTo(ScaleValue, AnimTime)
        .Ease(Ease.Linear).BackAndForth(LoopCount).OnComplete(AnimationStop).KeepAlive().Pause();

    public void Display(float delayTime, EggType slotType)
    {
        DnaRectTrans.Object.IsActive = LineGo.IsActive = PropertyImg.Object.IsActive = false;
        Show();
        _index = 0;
        PropertyImg.Sprite = EggPlates.Load(slotType, AssetRoot);
        this.AddTimer(delayTime, Search);
    }

    /// <summary>Sets what runs, once, when the element has been revealed.</summary>
    public void OnComplete(Action action) => _onComplete = action;

    void Search()
    {
        DnaRectTrans.Object.IsActive = true;
        _DnaScaneTween.Restart();
        StartMoveAnimation();
        if (IsVisible) AudioManager.Play(AudioChannelType.Foreground, Helper.getCfg<EggCfgs>(AssetRoot).DnaAnimAudio);
    }

    public void StartMoveAnimation()
    {
        if (_index == Rounds * MovePoints.Length) return;
        DnaRectTrans.MoveTo(MovePoints[_index++ % MovePoints.Length], AnimTime).OnComplete(StartMoveAnimation);
    }

    public void AnimationStop()
    {
        DnaRectTrans.LocalScale = Vector3.One;
        LineGo.IsActive = PropertyImg.Object.IsActive = true;
        var action = _onComplete;
        _onComplete = null;
        action?.Invoke();
    }
}
