using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class MusicCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored, Sound] public string Music = "";
    [Stored, Sprite] public string Cover = "";
    [Stored] public int PlayTime;

    /// <summary>The pinball boss that comes with the track.</summary>
    [Stored] public int BoosId;
}

public sealed partial class MusicCfgs : ScriptIdCfg<MusicCfg>
{
    [Stored] public Color FixedLayerColor;

    /// <summary>Stamina for a round of pinball.</summary>
    [Stored] public int PinballPowerCost;
    [Stored] public int ReStartPowerCost;
    [Stored] public List<List<int>> _unlockByLevel = [];

    /// <summary>The tracks that come with that level of the music app.</summary>
    public List<int> GetUnLockByLevel(int level) => _unlockByLevel[level - 1];

    /// <summary>The level of the music app that unlocks the track.</summary>
    public int UnlockLevelOf(int trackId) => _unlockByLevel.FindIndex(tracks => tracks.Contains(trackId)) + 1;
}
