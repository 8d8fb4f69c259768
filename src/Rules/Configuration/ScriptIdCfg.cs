using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>A table whose rows have the ids 1, 2, 3 and so on, without gaps.</summary>
public abstract class ScriptIdCfgBase<T> where T : class
{
    public abstract T[] Table { get; }

    public int Length => Table.Length;

    /// <summary>The row of that id, or null where there is none.</summary>
    public virtual T? this[int id] => (uint)(id - 1) < (uint)Table.Length ? Table[id - 1] : null;
}

public abstract partial class ScriptIdCfg<T> : ScriptIdCfgBase<T> where T : class
{
    [Stored] public T[] _table = [];

    public override T[] Table => _table;
}
