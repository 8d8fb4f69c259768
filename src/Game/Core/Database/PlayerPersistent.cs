namespace Kelvarin.Game;

/// <summary>A player's settings on this machine. Most are saved within a second of a change, and rarely changed ones immediately.</summary>
public partial class PlayerPersistent
{
    const float _savePeriod = 1;

    readonly TimerValueRef _saving = new();
    bool _isDirty;

    /// <summary>The logged-in player's settings, or null.</summary>
    public static PlayerPersistent? Current { get => _current.Value; private set => _current.Value = value; }
    static readonly WorldLocal<PlayerPersistent?> _current = new();

    public PlayerPersistent() => PlayerId = Database.PlayerId;

    public long PlayerId { get; internal set; }

    [field: Stored] public bool ArState { get; set => Change(ref field, value); }
    [field: Stored] public bool JoyStickState { get; set => Change(ref field, value); }
    [field: Stored] public float JoyStickSpeed { get; set => Change(ref field, value); } = 0.5f;
    [field: Stored] public bool OpenJoyStickHint { get; set => Change(ref field, value); } = true;
    [field: Stored] public float GyroSpeed { get; set => Change(ref field, value); }

    /// <summary>The home pages' layout, in their own format.</summary>
    [field: Stored] public byte[]? PageSaveInfo { get; set => Change(ref field, value); }
    [field: Stored] public bool SpecTips { get; set => Change(ref field, value); }
    [field: Stored] public bool BaiWalk { get; set => ChangeAtOnce(ref field, value); }
    [field: Stored] public bool DuelPowerCost { get; set => Change(ref field, value); } = true;

    /// <summary>The deck that was last chosen for a normal match, from 0.</summary>
    [field: Stored] public int DuelDeck { get; set => Change(ref field, value); }
    [field: Stored] public float SystemBarSetting { get; set => Change(ref field, value); } = 1;
    [field: Stored] public int MapZoomLevel { get; set => Change(ref field, value); } = 16;
    [field: Stored] public bool RankedFirstIn { get; set => Change(ref field, value); } = true;
    [field: Stored] public int LastGuideDragon { get; set => ChangeAtOnce(ref field, value); }
    [field: Stored] public int Theme { get; set => Change(ref field, value); } = 1;
    [field: Stored] public int MusicId { get; set => Change(ref field, value); }
    [field: Stored] public int WallpaperId { get; set => Change(ref field, value); } = 1;
    [field: Stored] public bool SoundMute { get; set => Change(ref field, value); }
    [field: Stored] public bool MusicMute { get; set => Change(ref field, value); }

    /// <summary>From 0 to 1.</summary>
    [field: Stored] public float MusicVolume { get; set => Change(ref field, value); } = 1;

    /// <summary>
    /// Loads the current player's settings, or the defaults (which are saved only once they change), and starts saving changes once per
    /// second.
    /// </summary>
    public static PlayerPersistent Load()
    {
        var settings = Database.GetPersistent() ?? new PlayerPersistent();
        settings._saving.Set(TimerManager.AddTimer(_savePeriod, settings.Save, cycle: true));
        return Current = settings;
    }

    /// <summary>Saves the last changes and stops the periodic saving.</summary>
    public void Clear()
    {
        _saving.Stop();
        if (Current == this) Current = null;
        Save();
    }

    void Change<T>(ref T setting, T value)
    {
        setting = value;
        _isDirty = true;
    }

    void ChangeAtOnce<T>(ref T setting, T value)
    {
        Change(ref setting, value);
        Save();
    }

    /// <summary>Saves the settings if they have changed.</summary>
    public void Save()
    {
        if (_isDirty && Database.UpdatePersistent(this)) _isDirty = false;
    }
}
