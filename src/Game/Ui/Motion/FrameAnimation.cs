namespace Kelvarin.Game;

/// <summary>Plays a sprite sequence on its image. The first sprites load immediately, the rest during playback.</summary>
public partial class FrameAnimation : AssetNodeWidget
{
    const int _minPreloading = 6;
    const float _frameDuration = 0.03f;

    [Stored] public bool AutoPlay = true;

    /// <summary>The name of a <see cref="FrameAnimationCfg"/>.</summary>
    [Stored, Sequence] public string AnimationName = "";

    public Action? onPlayEnd;

    readonly TimerValueRef _timerValueRef = new();
    int _loaded, _index;
    Image _image = null!;
    Sprite[] _sprites = [];
    FrameAnimationCfg? _cfg;

    protected override void OnWake()
    {
        _image = Get<Image>()!;
        _image.Color = default;
        var cfg = Helper.getCfg<FrameAnimationCfg>(AnimationName, AssetRoot);
        _sprites = new Sprite[cfg.Sprites.Length];
        int first = (int)MathF.Round(_frameDuration / Math.Max(cfg.Duration, 0.001f) * _minPreloading);
        while (_loaded < Math.Min(first, _sprites.Length)) LoadNext(cfg);
        _cfg = cfg;
    }

    void LoadNext(FrameAnimationCfg cfg) => _sprites[_loaded] = cfg.Sprites[_loaded++].LoadSprite(AssetRoot);

    protected override void OnEnable()
    {
        if (AutoPlay) Play();
    }

    /// <summary>Restarts a one-shot sequence, or resumes a looping one.</summary>
    /// <param name="action">Called at the end, and at the end of later runs.</param>
    public void Play(Action? action = null)
    {
        Pause();
        if (action is not null) onPlayEnd = action;
        if (_cfg is null)
        {
            // There is nothing to show, but code that waits for the end must continue.
            onPlayEnd?.Invoke();
            return;
        }
        _image.Color = Color.White;
        if (_cfg.Type == AnimationType.One) _index = 0;
        this.AddTimer(_cfg.Duration, ShowNext, cycle: true, _timerValueRef);
        ShowNext();
        if (_loaded < _sprites.Length) LoadRest(_cfg);
    }

    void ShowNext()
    {
        if (_index >= _sprites.Length)
        {
            if (_cfg!.Type == AnimationType.One || _sprites.Length == 0)
            {
                Pause();
                onPlayEnd?.Invoke();
                return;
            }
            _index = 0;
        }
        while (_loaded <= _index) LoadNext(_cfg!);
        _image.Sprite = _sprites[_index++];
    }

    /// <summary>Loads the remaining sprites, one per frame.</summary>
    async void LoadRest(FrameAnimationCfg cfg)
    {
        int before = _loaded;
        await AwaiterHelper.Yield;
        // Stop if another call of Play has taken over the loading.
        while (!IsDestroyed && before == _loaded && _loaded < _sprites.Length)
        {
            LoadNext(cfg);
            before = _loaded;
            await AwaiterHelper.Yield;
        }
    }

    /// <summary>Pauses on the current sprite.</summary>
    public void Pause() => _timerValueRef.Stop();

    protected override void OnDisable() => Pause();
}
