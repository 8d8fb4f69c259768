namespace Script.UI.DiaryStandalone;

/// <summary>The game's first screen: leads to the offline story or to the phone. The player must accept the privacy notice first.</summary>
public partial class DiaryLaunch : RadioGroup
{
    const string privacyKey = "prgztkjouivjvntrgrnusa", PolicyPage = "privacy.html";

    static readonly WorldLocal<DiaryLaunch?> _instance = new();

    [Stored] DiaryStartPanel _startPanel;
    [Stored] DiaryTransportPanel _transportPanel;
    [Stored] SceneObject _privacyPanel;
    [Stored] Button _privacyButton, _okButton, _lookButton;
    [Stored, Sound] string _music = "";

    Lazy<DiaryCfgs> _diaryCfgs = null!;

    public static DiaryLaunch? Instance => _instance.Value.Live();

    public DiaryCfgs DiaryCfgs => _diaryCfgs.Value;

    protected override void OnWake()
    {
        base.OnWake();
        _instance.Value = this;
        _diaryCfgs = Helper.lazyCfg<DiaryCfgs>(AssetRoot);
        _privacyButton.Clicked.Add(() => _privacyPanel.IsActive = true);
        _okButton.Clicked.Add(Accept);
        _lookButton.Clicked.Add(() => WebPage.ShowFile(PolicyPage.OriginalAsset()));
        if (AudioManager.IsReady)
        {
            AudioManager.RefreshMuteState();
            // The login screen's switch holds only for the title's music: the story and its film have none to turn theirs on again.
            bool isMuted = Database.GetGameUtils(GameUtils.IsLoginBgmMute, false);
            if (!isMuted) AudioManager.PlayNoWait(AudioChannelType.Background, _music, isLoop: true);
        }
        ShowStartPanel();
        _privacyPanel.IsActive = !IsOpenPrivacyPanel();
    }

    protected override async void OnFirstFrame() => await RepairNotice.ShowOwn();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _instance.Value = null;
    }

    void Accept()
    {
        Database.UpdateGameUtils(privacyKey, Machine.Id);
        _privacyPanel.IsActive = false;
    }

    /// <summary>Acceptance is stored per machine: a save copied from another machine doesn't count.</summary>
    public static bool IsOpenPrivacyPanel() => Database.GetGameUtils(privacyKey, "") == Machine.Id;

    public void ShowStartPanel() => NotifySelected(_startPanel);
    public void ShowTransportPanel() => NotifySelected(_transportPanel);
}
