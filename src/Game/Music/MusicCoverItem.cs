namespace Kelvarin.Game;

public enum MusicState { Lock, Stop, Play }

/// <summary>One cover of the music app's carousel. A tap centres it; a tap on the centre cover plays or stops its track.</summary>
public partial class MusicCoverItem : CycleScrollViewItem
{
    [Stored] Image _coverImg;
    [Stored] SceneObject _lockImgObj, _playImgObj, _pauseImgObj;

    MusicManager _manager = null!;
    MusicState _musciState;
    string _musicAssetName = "";
    bool _isCenter;

    /// <summary>The track shown, which changes as the carousel turns; 0 before the first <see cref="Display"/>.</summary>
    public int MusicCfgId { get; private set; }
    public string MusicName { get; private set; } = "";

    protected override void OnCreate() => _manager = Object.GetInParents<MusicManager>()!;

    public void Display(MusicCfg cfg)
    {
        MusicCfgId = cfg.Id;
        MusicName = cfg.Name;
        _musicAssetName = cfg.Music;
        _coverImg.Sprite = cfg.Cover.LoadSprite(_manager);
        RefreshMusicState();
    }

    /// <summary>Reads the state from the model, so that only the cover of the current track can show it as playing.</summary>
    public void RefreshMusicState()
    {
        var music = Player.Current.Music;
        _musciState = music.MusicId == MusicCfgId ? MusicState.Play
            : music.IsUnLocks(MusicCfgId) ? MusicState.Stop
            : MusicState.Lock;
        _lockImgObj.IsActive = _musciState == MusicState.Lock;
        _playImgObj.IsActive = _musciState == MusicState.Stop;
        _pauseImgObj.IsActive = _musciState == MusicState.Play;
    }

    public void PlayMusic() => _manager.PlayMusic(this, _musicAssetName);

    public void StopMusic() => _manager.StopMusic();

    public override void OnPointerClick(PointerEvent e)
    {
        base.OnPointerClick(e);
        // A cover that is gliding away counts as the centre until the carousel is at rest.
        if (!_isCenter || !_manager.CycleScrollView.CanSlide) return;
        // The second half of a double click would stop what the first has started.
        World.Part<PointerEvents>().EndClick();
        if (_musciState == MusicState.Stop) PlayMusic();
        else if (_musciState == MusicState.Play) StopMusic();
    }

    public override void SetSelectState(bool isCenter)
    {
        _isCenter = isCenter;
        if (isCenter) _manager.OnCoversMoved();
    }

    public override void OnTranslated() => _manager.OnCoversMoved();

    public override void SetItemAlpha(float alpha) => _coverImg.Color = _coverImg.Color.WithAlpha(alpha);
}
