/*
 * Describes the eggs row by row, together with the sounds and the ownership limits that go with
 * them. Prices and limits that depend on the app's level sit in arrays with level 1 at index 0.
 */
using Kelvarin.Data;
using NetMsg.Hatch;

namespace Kelvarin.Rules;

public sealed partial class EggCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored] public EggType EggType;
    [Stored, Sprite] public string Icon = "";
    [Stored] public AppIcon[] AppIcons = [];
    [Stored] public int IdentifyGold;
    [Stored] public int AnalyzeDiamond;
    [Stored] public int[] _sellGold = [];
    [Stored] public string Describe = "";

    /// <summary>The dragon that hatches.</summary>
    [Stored] public int DragonId;

    /// <summary>
    /// Level 3 reads _sellGold[2]. Level 0, or a level beyond the array, throws an
    /// IndexOutOfRangeException, so each egg needs an entry for every level that is asked for.
    /// </summary>
    public int GetAppLevelSellGold(int level) => _sellGold[level - 1];
}

public sealed partial class EggCfgs : ScriptIdCfg<EggCfg>
{
    /// <summary>The row for unidentified eggs.</summary>
    public const int UndefinedCfgId = 1;

    [Stored, Sound] public string AnalysisAnimAudio = "";
    [Stored, Sound] public string DnaAnimAudio = "";
    [Stored] public int[] _eggNumLimit = [];
    [Stored] public int[] _dragonNumLimit = [];

    /// <summary>Eggs that the player may own at that level of the egg app.</summary>
    public int GetAppLevelEggLimit(int level) => _eggNumLimit[level - 1];

    public int GetAppLevelDragonLimit(int level) => _dragonNumLimit[level - 1];
}
