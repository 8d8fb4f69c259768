using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum LineSuffixType { None, AppIcon, EquipIcon, CheckBtn, GoBtn }

public enum AppRoughType { Normal, Dragon, Egg }

public sealed partial class IllustratedLineInfo
{
    [Stored] public string Title = "";
    [Stored] public string Content = "";
    [Stored] public LineSuffixType LineSuffix;
    [Stored, Sprite] public string EquipIcon = "";
    [Stored] public AppRoughType Type;
    [Stored] public int CfgId;
}

public sealed partial class Illustrated
{
    [Stored, Sprite] public string Icon = "";
    [Stored] public int SkinId;
    [Stored] public IllustratedLineInfo[] LineInfos = [];
    [Stored] public int StarLevel;
}

public sealed partial class CardIllustratedCfg
{
    [Stored] public int Id;
    [Stored] public CardProperty Property;
    [Stored] public Illustrated[] Illustrates = [];
}

/// <summary>The card handbook.</summary>
public sealed partial class CardIllustratedCfgs : ScriptIdCfg<CardIllustratedCfg>
{
    [Stored, Sprite] public string[] PropertyBkgs = [];

    /// <summary>Lines for a skin that the card does not have.</summary>
    [Stored] public IllustratedLineInfo[] NoIllustratedLineInfos = [];

    List<CardIllustratedCfg>? _sortById;
    Dictionary<CardProperty, List<CardIllustratedCfg>>? _illustratedDic;

    public List<CardIllustratedCfg> GetIllustratesSortById() => _sortById ??= [.. _table];

    /// <summary>Throws for a property that no row has.</summary>
    public List<CardIllustratedCfg> GetIllustratesByProperty(CardProperty property) =>
        (_illustratedDic ??= _table.GroupBy(row => row.Property).ToDictionary(g => g.Key, g => g.ToList()))[property];
}
