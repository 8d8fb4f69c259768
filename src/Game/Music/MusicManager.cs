using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>
/// The music app: a carousel of covers that plays the phone's background music, and the entry to each track's pinball game. The few
/// covers are a sliding window over the circular list of tracks.
/// </summary>
[WindowOf(AppType.Music, IsQuick = true)]
public partial class MusicManager : AppWindow
{
    static readonly WorldLocal<MusicManager?> _instance = new();

    [Stored] public CycleScrollView CycleScrollView;
    [Stored] public Button LeftButton, RightButton, RetureBt;
    [Stored] public Slider VolumeSlider;
    [Stored] public MusicWaveAnim WaveAnim;

    /// <summary>Replaces the pinball entry while the centre track is locked.</summary>
    [Stored] public Label LockText;
    [Stored] Label _musicNameText, _pinballCostText;
    [Stored] Button _pinballEntry;

    int _currBeginCfgIndex;

    /// <summary>Null while the window doesn't exist.</summary>
    public static MusicManager? Instance => _instance.Value.Live();

    public override bool IsIdle => false;

    /// <summary>The table index of the leftmost cover's track; any value wraps around. Setting it redisplays the covers.</summary>
    public int CurrBeginCfgIndex
    {
        get => _currBeginCfgIndex;
        set
        {
            _currBeginCfgIndex = value;
            RefreshItems();
        }
    }

    protected override Button BackButton => RetureBt;
    protected override Color BarColor => Tracks.FixedLayerColor;

    MusicCfgs Tracks => Helper.getCfg<MusicCfgs>(this);
    StringCfg Texts => Helper.getCfg<StringCfg>(this);

    /// <summary>The cover nearest to the centre, also in the middle of a drag.</summary>
    MusicCoverItem CenterCover => CoverAt(CycleScrollView.CenterIndex);

    public override void Initialize()
    {
        _instance.Value = this;
        _pinballCostText.Text = $"{Texts.SubSign}{Tracks.PinballPowerCost}";
        _pinballEntry.Clicked.Add(EnterPinball);
        LeftButton.Clicked.Add(OnLeftClick);
        RightButton.Clicked.Add(OnRightClick);
        VolumeSlider.ValueChanged.Add(volume => HomePage.Instance?.SetMusicVolume(volume));
    }

    public override async CoroutineTask CheckSynchronized(App app) => await Player.Current.Music.GetMusicAsync();

    public override void OnRefresh(App app)
    {
        VolumeSlider.SetWithoutNotify(AudioManager.GetVolume(AudioChannelType.Background));
        CycleScrollView.PlaceItems();
        CalcBeginCfgIndex(Player.Current.Music);
    }

    /// <summary>Centres the current track or, in silence, the first unlocked one.</summary>
    public void CalcBeginCfgIndex(Music music)
    {
        var target = Tracks[music.MusicId] ?? Array.Find(Tracks.Table, track => music.IsUnLocks(track.Id));
        CurrBeginCfgIndex = target is null ? 0 : target.Id - CycleScrollView.CenterIndex - 1;
    }

    public void ModifyBeginCfgIndex(int delta) => CurrBeginCfgIndex += delta;

    /// <summary>
    /// Slides the window of tracks after the covers have changed places, so that the centre cover keeps its track. Calling it again
    /// changes nothing.
    /// </summary>
    public void OnCoversMoved()
    {
        // A glide goes on after a lost connection has removed the player.
        if (Player.Instance is null) return;
        // The carousel also reports its first placement, before any cover has a track.
        if (CenterCover.MusicCfgId == 0) return;
        int delta = CenterCover.MusicCfgId - TrackAt(CycleScrollView.CenterIndex).Id;
        if (delta != 0) ModifyBeginCfgIndex(delta);
    }

    public void RefreshItems()
    {
        for (int position = 0; position < CycleScrollView.ListSortedItems.Count; position++)
            CoverAt(position).Display(TrackAt(position));
        RefreshCenterInfo(CenterCover);
    }

    public void RefreshCenterInfo(MusicCoverItem cover)
    {
        var music = Player.Current.Music;
        bool isUnlocked = music.IsUnLocks(cover.MusicCfgId);

        _musicNameText.Text = cover.MusicName;
        _pinballEntry.Object.IsActive = isUnlocked;
        LockText.Object.IsActive = !isUnlocked;
        if (!isUnlocked) LockText.Text = string.Format(Texts.MusicLock, Tracks.UnlockLevelOf(cover.MusicCfgId));
        if (music.MusicId == 0 || Player.Current.Persistent.MusicMute) WaveAnim.StopAnimation();
        else WaveAnim.PlayAnimation();
    }

    /// <summary>Makes the cover's track the phone's background music, which goes on after the app is closed.</summary>
    public void PlayMusic(MusicCoverItem cover, string assetName)
    {
        Player.Current.Music.PlayMusicReq(cover.MusicCfgId);
        HomePage.Instance?.PlayMusic(true, assetName);
        if (Player.Current.Persistent.MusicMute) FlyTip.Show(Texts.MusicIsMuted);
        RefreshItems();
    }

    public void StopMusic()
    {
        Player.Current.Music.StopMusicReq();
        HomePage.Instance?.PlayMusic(false, "");
        RefreshItems();
    }

    /// <summary>Takes the stamina and starts a game against the centre track's boss.</summary>
    public void EnterPinball()
    {
        if (!Player.Current.CheckDeductStamina(Tracks.PinballPowerCost))
        {
            MessageBox.Refuse(Texts.BTNoPower);
            return;
        }
        Player.Current.Music.StartPinball();
        Pinball.Manager.BossId = Tracks[CenterCover.MusicCfgId]!.BoosId;
        LoadScene.Load(LoadScene.Pinball);
    }

    void OnLeftClick() => Move(CycleScrollView.SwitchToPrevious);

    void OnRightClick() => Move(CycleScrollView.SwitchToNext);

    async void Move(Action startGlide)
    {
        LeftButton.Interactable = RightButton.Interactable = false;
        startGlide();
        await CycleScrollView.GetAwaiter().While(this);
        LeftButton.Interactable = RightButton.Interactable = true;
    }

    MusicCoverItem CoverAt(int position) => (MusicCoverItem)CycleScrollView.ListSortedItems[position];

    MusicCfg TrackAt(int position)
    {
        var tracks = Tracks.Table;
        int index = (position + _currBeginCfgIndex) % tracks.Length;
        return tracks[index < 0 ? index + tracks.Length : index];
    }
}
