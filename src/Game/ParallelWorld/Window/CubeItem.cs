namespace Kelvarin.Game;

/// <summary>The parallel world's cube: its face for each step, a wait's count-down, and the star that opens the star game.</summary>
public partial class CubeItem : AssetNodeWidget
{
    const float _pulseScale = 0.8f, _pulseTime = 0.2f;
    const int _pulses = 4;

    [Stored] SceneObject _frame;
    [Stored, Child<Image>(0)] SceneObject _waitItemsObj;
    [Stored] Button _starBtn;
    [Stored] Label _waitTimeText;
    [Stored] Image _dottedLine;

    /// <summary>The signs for writing and for reading a bottle.</summary>
    [Stored] SceneObject _pencilObj, _pecieObj;
    [Stored] Label _descText;

    /// <summary>The text's colours on the tappable frame and during a wait.</summary>
    [Stored] Color _frameColor, _waitColor;

    Image _cubeImg = null!;
    CanvasGroup _cubeCanvas = null!;
    SceneObject? _starParticle;
    ParallelWorldManager _manager = null!;
    Tween _starTweener;
    Routine? _countDown;

    StringCfg Texts => Helper.getCfg<StringCfg>(AssetRoot);
    ParallelWorldCfg Cfg => Helper.getCfg<ParallelWorldCfg>(AssetRoot);

    protected override void OnCreate()
    {
        _cubeImg = Get<Image>()!;
        _cubeCanvas = Get<CanvasGroup>()!;
        _manager = Object.GetInParents<ParallelWorldManager>()!;
        _starBtn.Clicked.Add(() => _manager.StarPanel.Show());
        var pulse = this.Sequence();
        for (int i = 0; i < _pulses; i++)
            pulse.Append(_starBtn.Transform.ScaleTo(_pulseScale, _pulseTime)).Append(_starBtn.Transform.ScaleTo(1, _pulseTime));
        _starTweener = pulse.Wait(1).Repeat().KeepAlive().Pause();
    }

    public void Refresh(ParaState state)
    {
        bool isWaiting = state is ParaState.Waiting or ParaState.Matching;
        Object.IsActive = true;
        _cubeImg.Sprite = Cfg.CubeSprites[state == ParaState.Matching ? 1 : 0].LoadSprite(AssetRoot);
        _descText.Text = Cfg.CubeDescs[(int)state];
        _descText.Color = isWaiting ? _waitColor : _frameColor;

        _frame.IsActive = !isWaiting;
        _waitItemsObj.IsActive = isWaiting;
        _waitItemsObj.Child(0).IsActive = state == ParaState.Waiting;
        _pencilObj.IsActive = state == ParaState.Note;
        _pecieObj.IsActive = state == ParaState.Check;
        if (state == ParaState.Sign) _starParticle = _starParticle.Live() ?? Cfg.StarParticle.LoadGameObject(AssetRoot).Copy(Object);
        else DestroyParticle();

        if (isWaiting) _starTweener.Restart();
        else _starTweener.Rewind();
        _countDown?.Stop();
        if (isWaiting && Object.IsActiveInTree) _countDown = Run(CountDown());
    }

    /// <summary>A wait may end while the window is hidden, which stops the count-down.</summary>
    IEnumerator<Wait> CountDown()
    {
        while (Player.Instance is { } player)
        {
            int rest = player.ParallelWorld.CoolTime - Gate.ServerTime;
            if (rest < 0) break;
            _waitTimeText.Text = rest switch
            {
                > 3600 => string.Format(Texts.ParaWaitFmt, rest / 3600, Texts.Hour),
                > 60 => string.Format(Texts.ParaWaitFmt, rest / 60, Texts.Minute),
                _ => string.Format(Texts.ParaWaitFmt, rest, Texts.Second),
            };
            yield return Wait.RealSeconds(1);
        }
        if (Player.Instance is not null) _manager.OnWaitingEnd();
    }

    /// <summary>Fades the cube and, at the end of a fade-out, hides it.</summary>
    public void Fade(bool fadeOut, float duration)
    {
        _cubeCanvas.CompleteTweens();
        Object.IsActive = true;
        _cubeCanvas.Interactable = !fadeOut;
        _cubeCanvas.FadeTo(fadeOut ? 0 : 1, duration).Ease(Ease.InQuad).OnComplete(() => Object.IsActive = !fadeOut);
    }

    public void DottedLineFade(bool fadeOut, float duration)
    {
        _dottedLine.KillTweens();
        _dottedLine.FadeTo(fadeOut ? 0 : 1, duration);
    }

    public void DestroyParticle()
    {
        _starParticle.Live()?.Destroy();
        _starParticle = null;
    }
}
