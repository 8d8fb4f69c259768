using Kelvarin.Data;

namespace Kelvarin.Rules.BabelTower;

/// <summary>How floors are called.</summary>
[StoredName("BabelTowerStringCfg")]
public sealed partial class StringCfg
{
    /// <summary>By floor; the first entry is not used.</summary>
    [Stored] public List<string> NumberMap = [];
    [Stored, Slots(1)] public string LevelFormat = "";
    [Stored] public string TopLevel = "";
}
