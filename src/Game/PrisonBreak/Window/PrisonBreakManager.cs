using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>
/// The prison-break app, an old computer behind a password: folders with texts and pictures that hide the next folder's password, and a
/// store. Its panels are frames that cover the main panel.
/// </summary>
[WindowOf(AppType.PrisonBreak)]
public partial class PrisonBreakManager : AppWindow
{
    static readonly WorldLocal<PrisonBreakManager?> _instance = new();

    [Stored] SceneObject _mainPanel;
    [Stored] Button _folderBtn, _backStageBtn, _returnBtn;
    [Stored] LoginPanel _loginPanel;
    [Stored] FolderPanel _folderPanel;
    [Stored] BackStagePanel _backStagePanel;
    [Stored] PrisonMessageBox _messageBox;

    /// <summary>Null while the window doesn't exist.</summary>
    public static PrisonBreakManager? Instance => _instance.Value.Live();

    public FolderPanel FolderPanel => _folderPanel;
    public PrisonMessageBox MessageBox => _messageBox;

    /// <summary>The icons of folders and files.</summary>
    public FreeUsedList<IconItem> IconList { get; private set; } = null!;

    PrisonBreakCfg Cfg => Helper.getCfg<PrisonBreakCfg>(this);

    protected override Button BackButton => _returnBtn;

    public override void Initialize()
    {
        _instance.Value = this;
        IconList = this.CreatePool<IconItem>();
        _folderBtn.Clicked.Add(_folderPanel.Show);
        _backStageBtn.Clicked.Add(_backStagePanel.Show);
    }

    public override async CoroutineTask CheckSynchronized(App app)
    {
        if (await Player.Current.PrisonBreak.IsUnLockedAsync()) _loginPanel.Hide();
    }

    public override void OnPause() => _mainPanel.IsActive = false;

    public override void OnResume() => _mainPanel.IsActive = true;

    public Sprite GetFolderUnlockSprite() => Cfg.UnlockIcon.LoadSprite(this);
    public Sprite GetFolderLockSprite() => Cfg.LockIcon.LoadSprite(this);
    public Sprite GetTextSprite() => Cfg.TextIcon.LoadSprite(this);
    public Sprite GetPictureSprite() => Cfg.PictureIcon.LoadSprite(this);
}
