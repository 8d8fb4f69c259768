using NetMsg.Journal;

namespace Kelvarin.Game;

/// <summary>The player's progress in the story diary.</summary>
public partial class DiaryData
{
    [Stored] public bool Readed;
    [Stored] public Dictionary<int, bool> TransportOpened = [];
    [Stored] public List<int> ActiveNpcs = [];
    [Stored] public int MainMission;
    [Stored] public Dictionary<int, MissionStatus> Missions = [];

    public DiaryData() { }

    /// <summary>Creates a new diary with the first transport and the first characters unlocked.</summary>
    public DiaryData(DiaryCfgs cfgs)
    {
        TransportOpened[1] = true;
        ActiveNpcs.AddRange(cfgs.InitActors);
    }
}
