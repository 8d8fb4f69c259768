using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class DiaryTaskCfg
{
    public enum TaskType { Main, Branch }

    [Stored] public int Id;
    [Stored] public TaskType Type;
    [Stored] public int NextId;

    /// <summary>Actors that come and go when the task is done.</summary>
    [Stored] public List<int> Actives = [];

    /// <summary>Actors that come and go when the task is done.</summary>
    [Stored] public List<int> Disappears = [];
}

public sealed partial class DiaryTaskCfgs : ScriptIdCfg<DiaryTaskCfg>;
