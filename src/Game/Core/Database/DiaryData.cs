using NetMsg.Journal;

namespace Kelvarin.Game;

/// <summary>How far the player has come in the story diary.</summary>
public partial class DiaryData
{
    [Stored] public bool Readed;
    [Stored] public Dictionary<int, bool> TransportOpened = [];
    [Stored] public List<int> ActiveNpcs = [];
    [Stored] public int MainMission;
    [Stored] public Dictionary<int, MissionStatus> Missions = [];

    public DiaryData() { }

    /// <summary>A diary that begins: the first transport is open and the first characters are there.</summary>
    public DiaryData(DiaryCfgs cfgs)
    {
        TransportOpened[1] = true;
        ActiveNpcs.AddRange(cfgs.InitActors);
    }
}
