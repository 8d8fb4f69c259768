namespace Script.UI.DiaryStandalone;

/// <summary>The launcher's first page: what the game is, the story's film, and the two ways to begin.</summary>
public partial class DiaryStartPanel : MutexShowItem
{
    /// <summary>In the order of <see cref="StandaloneDescType"/>.</summary>
    [Stored] Toggle[] _topRightToggles = [];
    [Stored] Label _contentDesc;
    [Stored, Child<Label>(0), Child<Image>(1)] Button _jumpBtn;
    [Stored] Button _openVideo, _startGame, _enterPhone;
    [Stored] VideoPlayer _videoPlayer;

    Label _jumpBtnTxt = null!;
    Image _jumpBtnIcon = null!;
    StandaloneDescType _curSelectType;

    static DiaryCfgs Cfgs => DiaryLaunch.Instance!.DiaryCfgs;

    protected override void OnWake()
    {
        base.OnWake();
        _jumpBtnTxt = _jumpBtn.GetChildComponent<Label>(0)!;
        _jumpBtnIcon = _jumpBtn.GetChildComponent<Image>(1)!;
        for (int i = 0; i < _topRightToggles.Length; i++)
        {
            var type = (StandaloneDescType)i;
            _topRightToggles[i].ValueChanged.Add(isOn => OnSelectStateChanged(isOn, type));
            if (_topRightToggles[i].IsOn) OnSelectStateChanged(true, type);
        }
        _jumpBtn.Clicked.Add(OnJumpBtnClick);
        _openVideo.Clicked.Add(OnOpenVideoClick);
        _startGame.Clicked.Add(OnStartGameClick);
        _enterPhone.Clicked.Add(OnEnterPhoneClick);
        // A build without ffmpeg has no films.
        _openVideo.Object.IsActive = File.Exists(Film);
    }

    protected override void OnEnable() =>
        _startGame.Object.GetInChildren<Label>()!.Text = DiaryPersistent.Instance.IsCompleted() ? Cfgs.ReStartGame : Cfgs.StartGame;

    static string Film => Cfgs[DiaryPersistent.DiaryId]!.EnterCg.GetVideoPath();

    public void OnSelectStateChanged(bool isOn, StandaloneDescType descType)
    {
        if (!isOn || Array.Find(Cfgs.StandaloneDescs, row => row.DescType == descType) is not { } desc) return;
        _curSelectType = descType;
        _contentDesc.Text = desc.ContentDesc;
        _jumpBtn.Object.IsActive = !string.IsNullOrWhiteSpace(desc.ButtonIcon);
        if (!_jumpBtn.Object.IsActive) return;
        _jumpBtnTxt.Text = desc.ButtonTxt;
        _jumpBtnIcon.Sprite = desc.ButtonIcon.LoadSprite(AssetRoot);
    }

    public void OnJumpBtnClick()
    {
        switch (_curSelectType)
        {
            case StandaloneDescType.AboutKelvarin:
                AboutPage.Show(Cfgs);
                break;
            case StandaloneDescType.TrailingPlan when !WebPage.Open(Cfgs.QQKey):
                FlyTip.Refuse(Cfgs.QQOpenFailed);
                break;
        }
    }

    public void OnOpenVideoClick() => Cinema.Of(_videoPlayer).Play(Film);

    /// <summary>A finished town can be visited again instead of beginning anew.</summary>
    public async void OnStartGameClick()
    {
        if (DiaryPersistent.Instance.IsCompleted())
        {
            var answer = await SimpleMsgBox.Instance
                .DisplayTitleHint(Cfgs.ReStartGame, Cfgs.RestartQuestion, Cfgs.ReStartGame, cancelDesc: Cfgs.VisitTown).While(this);
            if (answer == MessageBoxButton.Ok) DiaryPersistent.Instance.ReStart();
        }
        DiaryLaunch.Instance!.ShowTransportPanel();
    }

    /// <summary>A player who is still logged in skips the login.</summary>
    void OnEnterPhoneClick() => LoadScene.Load(Player.Instance is { IsInitialized: true } ? LoadScene.MainScene : LoadScene.CheckUpdate);
}
