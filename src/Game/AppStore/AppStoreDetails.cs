using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>The details page: an app's description, what it or its next level offers, and the install button.</summary>
public partial class AppStoreDetails : Widget
{
    [Stored] Label _appName;
    [Stored] Image[] _appPictures = [];
    [Stored] Label _fixedDesc, _newDesc;

    /// <summary>Its first child is the price, with the number second; its second child says what it does.</summary>
    [Stored, Child<Label>(0, 1), Child<Label>(1)] Button _installBtn;

    /// <summary>Beside the button: the phone level that the installation needs, while the phone is below it.</summary>
    [Stored] Label _levelHint;

    /// <summary>One picture over the whole page, its first child.</summary>
    [Stored, Child<Image>(0)] SceneObject _pictureScaleObj;

    SceneObject _installObj = null!;
    Label _goldCost = null!, _desText = null!;

    static AppStoreManager Manager => AppStoreManager.Instance!;

    protected override void OnCreate()
    {
        _installObj = _installBtn.Object.Child(0);
        _goldCost = _installObj.GetChildComponent<Label>(1)!;
        _desText = _installBtn.GetChildComponent<Label>(1)!;
        _installBtn.Clicked.Add(() => Manager.InstallApp());
        foreach (var picture in _appPictures) picture.Get<Button>()!.Clicked.Add(() => ShowWhole(picture.Sprite));
        _pictureScaleObj.Get<Button>()!.Clicked.Add(() => _pictureScaleObj.IsActive = false);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Refresh();
    }

    void ShowWhole(Sprite? picture)
    {
        _pictureScaleObj.GetChildComponent<Image>(0)!.Sprite = picture;
        _pictureScaleObj.IsActive = true;
    }

    public override void Show()
    {
        base.Show();
        Manager.DetailFrontGo.IsActive = true;
        Refresh();
    }

    public override void Hide()
    {
        base.Hide();
        Manager.DetailFrontGo.IsActive = _pictureScaleObj.IsActive = false;
    }

    public void Refresh()
    {
        if (Manager.LastSelected is not { AppCfg: { } app, Cfg: { } cfg }) return;
        var apps = Player.Current.AppSets;
        _appName.Text = app.Name;
        for (int i = 0; i < _appPictures.Length; i++)
        {
            _appPictures[i].Object.IsActive = i < cfg.Preview.Length;
            if (i < cfg.Preview.Length) _appPictures[i].Sprite = cfg.Preview[i].LoadSprite(AssetRoot);
        }
        _fixedDesc.Text = cfg.Info.Replace("\\n", "\n");

        var texts = Manager.StrCfgs;
        _levelHint.Text = "";
        int level = apps.GetAppLevelByCfgId(app.Id);
        if (cfg.NextStep(level) is not { } next) Lock(texts.AppMaxLevel, texts.Null);
        else if (!apps.IsUnLocked((AppType)app.Id)) Lock(texts.Locked, cfg.NewInfo);
        else
        {
            bool isHighEnough = apps.SystemLevel >= next.SystemLevel;
            _newDesc.Text = next.NewInfo;
            _goldCost.Text = $"{texts.SubSign}{next.Gold}";
            SetOpen(isHighEnough);
            if (!isHighEnough) _levelHint.Text = $"手机系统升到{next.SystemLevel}级后才能{(level == 0 ? "安装" : "升级")}";
            _desText.Text = level == 0 ? texts.InstallApp : isHighEnough ? texts.UpgradeApp : texts.SystemLevelLimit;
        }
    }

    void SetOpen(bool isOpen) => _installBtn.Interactable = _installObj.IsActive = isOpen;

    /// <summary>Disables the purchase and shows the reason.</summary>
    void Lock(string reason, string news)
    {
        SetOpen(false);
        (_desText.Text, _newDesc.Text) = (reason, news);
    }
}
