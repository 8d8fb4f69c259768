using Kelvarin.Data;

namespace Kelvarin.Rules;

public abstract partial class DiaryActorCfg
{
    /// <summary>A face of the actor by name.</summary>
    public sealed partial class Pair
    {
        [Stored] public string Name = "";
        [Stored, Sprite] public string Icon = "";
    }

    [Stored] public List<Pair> Heads = [];
}

public sealed partial class DiaryNpcCfg : DiaryActorCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored, Template] public string Prefab = "";
    [Stored, Graph] public string Dialogue = "";
    [Stored] public bool AutoDialogue;

    /// <summary>A task that must be done first; 0 for none.</summary>
    [Stored] public int PreTaskId;
}

public sealed partial class DiaryPlayerCfg : DiaryActorCfg
{
    [Stored, Template] public string Prefab = "";
}

public sealed partial class DiaryActorCfgs : ScriptIdCfgBase<DiaryNpcCfg>
{
    [Stored] public DiaryPlayerCfg Player = new();

    /// <summary>Other players in the scene.</summary>
    [Stored, Template] public string Agent = "";
    [Stored] public DiaryNpcCfg[] _npcs = [];

    public override DiaryNpcCfg[] Table => _npcs;
}
