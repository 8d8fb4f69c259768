/*
 * Stores strategy guides by type, each a background with a list of strategies of a title, three
 * lines and an icon. Callers reach a guide through the indexer of StrategyCfgs.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum StrategyType { ThreeDay, TwoDay, HungUp }

public sealed partial class Strategy
{
    [Stored] public int Number;
    [Stored] public string Title = "";
    [Stored] public string FirstLine = "";
    [Stored] public string SecondLine = "";
    [Stored] public string ThirdLine = "";
    [Stored, Sprite] public string Icon = "";
    [Stored] public string IconName = "";
}

public sealed partial class StrategyCfg
{
    [Stored, Sprite] public string Background = "";
    [Stored] public Strategy[] Strategies = [];
}

public sealed partial class StrategyCfgs
{
    [Stored] public Dictionary<StrategyType, StrategyCfg> _strategyDic = [];

    /// <summary>
    /// Throws a KeyNotFoundException if the table has no guide of this type, so a new StrategyType
    /// needs an entry too.
    /// </summary>
    public StrategyCfg this[StrategyType type] => _strategyDic[type];
}
