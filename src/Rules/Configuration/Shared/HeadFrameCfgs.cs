using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>The frame with id 0 stands for "no frame".</summary>
public sealed partial class HeadFrameCfgs
{
    [Stored, Sprite] public string[] _table = [];

    public string this[int index] => _table[index];

    public int Length => _table.Length;
}
