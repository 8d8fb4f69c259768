using Script.AOT.JsonFormatters;

namespace Script.UI.Login;

/// <summary>The last step before the phone: the start button, and the television with the game's film.</summary>
[StoredName("LoginStartPanel")]
public partial class StartPanel : MutexShowItem
{
    [Stored] Button _startButton, _tvShowBtn;

    /// <summary>The television's tube: a raw image, a video player and an audio source.</summary>
    [Stored] Transform _tvTrans;

    /// <summary>What the television shows while no film runs.</summary>
    [Stored] Transform _animTrans;

    // The notice about playing hours and recharges that content may bring. The panel leaves it alone.
    [Stored] SceneObject? _antiAddictionPanel;
    [Stored] Label? _loginTimeHint, _rechargeHint;
    [Stored] Button? _confirmBtn;

    Texture _texture = null!;
    VideoPlayer _videoPlayer = null!;
    ServerInfo _serverInfo = new();
    bool _inited;

    /// <summary>Also true while the film is paused; the music stays off meanwhile.</summary>
    public bool IsFilmOn => _inited;

    static string Film => AccountLogin.Instance!.LoginCfg.OpenVideo.GetVideoPath();

    public void SetInfo(LoginSuccess result) => _serverInfo = result.Server!;

    public void MuteFilm(bool isMute) => _tvTrans.Get<AudioSource>()!.IsMuted = isMute;

    protected override void OnWake()
    {
        base.OnWake();
        _texture = new RenderTexture("television", 480, 360, depth: 0);
        _videoPlayer = _tvTrans.Get<VideoPlayer>()!;
        _tvTrans.Get<RawImage>()!.Texture = _videoPlayer.Target = _texture;
        _videoPlayer.Ended.Add(VideoExtension.NotifyIfNotShown);
        _videoPlayer.Ended.Add(_ => SwitchOff());
        _startButton.Clicked.Add(Connect);
        _tvShowBtn.Clicked.Add(VideoClick);
        // A build without ffmpeg has no films; the dragon flies all the same.
        _tvShowBtn.Object.IsActive = File.Exists(Film);
    }

    protected override void OnFrame()
    {
        // The dragon stays until the film has its first picture, and doesn't come back when the film begins again.
        if (_videoPlayer.FramesShown > 0) _animTrans.Object.IsActive = false;
        if (_tvShowBtn.TargetGraphic is { } sign) sign.Object.IsActive = !_videoPlayer.IsPlaying;
    }

    public void Connect()
    {
        Log.Info("启动");
        string voice = AccountLogin.Instance!.LoginCfg.StartClickVoice;
        if (AudioManager.Has(voice)) AudioManager.Play(AudioChannelType.Foreground, voice);
        Log.Info($"连接:{_serverInfo.GameId} {_serverInfo.Host} {_serverInfo.Port}");
        Gate.Connect(_serverInfo);
    }

    /// <summary>The first tap starts the film; later taps pause and resume it.</summary>
    public void VideoClick()
    {
        if (_videoPlayer.IsPlaying)
        {
            _videoPlayer.Pause();
            return;
        }
        if (!_inited)
        {
            _inited = true;
            AudioManager.Stop(AudioChannelType.Background);
            _tvTrans.Object.IsActive = true;
            _videoPlayer.Source = Film;
            _videoPlayer.IsLooping = true;
        }
        _videoPlayer.Play();
    }

    /// <summary>Resets the television and resumes the music, when the film can't be played or the player moves on.</summary>
    void SwitchOff()
    {
        if (!_inited) return;
        _inited = false;
        _videoPlayer.Live()?.Stop();
        if (_tvTrans.Live() is not { Object.IsDestroyed: false }) return;
        _tvTrans.Object.IsActive = false;
        _animTrans.Object.IsActive = true;
        if (IsVisible) AccountLogin.Instance?.PlayLoginMusic();
    }

    protected override void OnDisable() => SwitchOff();

    /// <summary>The film ends with the panel, and no music follows.</summary>
    protected override void OnQuit() => _inited = false;

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _videoPlayer.Live()?.Stop();
        _texture.Dispose();
    }
}
