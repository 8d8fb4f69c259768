namespace Kelvarin.Game;

/// <summary>One system setting with a switch or a slider. A change is stored and takes effect at once.</summary>
public partial class SystemSettingsItem : AssetNodeWidget
{
    [Stored] Label _symSetName, _txtDesc;
    [Stored] Image _imgDesc;
    [Stored] RadioGroup _radioGroup;
    [Stored] MutexShowItem _toggleObj, _slideObj;
    [Stored] ToggleGroup _group;
    [Stored] Toggle _close, _open;
    [Stored] Slider _scrollbar;

    SystemSettingsCfg _symSetCfg = null!;

    static PlayerPersistent Local => Player.Current.Persistent;

    protected override void OnCreate()
    {
        _scrollbar.ValueChanged.Add(OnScrollbarMove);
        _open.ValueChanged.Add(OnOpenStateChanged);
    }

    /// <summary>Shows the stored value without writing it. The item's height follows its picture and text.</summary>
    public void Display(SystemSettingsCfg cfg)
    {
        bool hasPicture = !string.IsNullOrWhiteSpace(cfg.ImageDesc);

        _symSetCfg = cfg;
        Object.Name = $"{cfg.Type}Setting";
        _symSetName.Text = cfg.Name;
        _txtDesc.Text = cfg.TxtDesc;
        _txtDesc.Object.IsActive = !string.IsNullOrWhiteSpace(cfg.TxtDesc);
        _imgDesc.Sprite = hasPicture ? cfg.ImageDesc.LoadSprite(AssetRoot) : null;
        _imgDesc.Object.IsActive = hasPicture;
        ChangeType(cfg.Type);
    }

    public void ChangeType(SystemSettingsType type)
    {
        switch (type)
        {
            case SystemSettingsType.SystemBar:
                _radioGroup.NotifySelected(_slideObj);
                _scrollbar.SetWithoutNotify(Local.SystemBarSetting);
                break;
            case SystemSettingsType.Music: ShowSwitch(Local.MusicMute); break;
            case SystemSettingsType.Sound: ShowSwitch(Local.SoundMute); break;
        }
    }

    public void OnScrollbarMove(float value)
    {
        if (_symSetCfg.Type != SystemSettingsType.SystemBar) return;
        Local.SystemBarSetting = value;
        HomePage.Instance?.FixedColumn.UpdateSystemBarDistance(value);
    }

    public void OnOpenStateChanged(bool isOn)
    {
        if (_symSetCfg.Type == SystemSettingsType.Music) Local.MusicMute = !isOn;
        if (_symSetCfg.Type == SystemSettingsType.Sound) Local.SoundMute = !isOn;
        AudioManager.RefreshMuteState();
    }

    void ShowSwitch(bool isMuted)
    {
        _radioGroup.NotifySelected(_toggleObj);
        _group.SwitchAllOff(notify: false);
        _close.SetWithoutNotify(isMuted);
        _open.SetWithoutNotify(!isMuted);
    }
}
