using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>The index of a value's icon and name plate in <see cref="DragonShareCfg"/>.</summary>
public enum PropertyType { HP, Exp, Lv, Frendship, Happy, Attack }

/// <summary>Art and texts that cards, eggs and dragons share. Each list goes by the value of an enumeration.</summary>
public sealed partial class DragonShareCfg
{
    /// <summary>By card type.</summary>
    [Stored, AtLeast(2)] public string[] CardTypes = [];

    /// <summary>By element; the fifth is for an unidentified egg.</summary>
    [Stored, Sprite, AtLeast(5)] public string[] Propertys = [];

    /// <summary>By element; the fifth is for an unidentified egg.</summary>
    [Stored, Sprite, AtLeast(5)] public string[] TextPropertys = [];

    /// <summary>Health, experience, level, friendship, happiness, attack.</summary>
    [Stored, Sprite, AtLeast(6)] public string[] Numericals = [];

    /// <summary>Health, experience, level, friendship, happiness, attack.</summary>
    [Stored, Sprite, AtLeast(6)] public string[] TextNumericals = [];
    [Stored, AtLeast(5)] public string[] PropertyText = [];
    [Stored, AtLeast(5)] public Color[] PropertyTextColor = [];

    /// <summary>By the time tag of a card's skill.</summary>
    [Stored, Sprite, AtLeast(4)] public string[] SkillUseTime = [];

    /// <summary>What the dragon's page says while there is no friendship yet, and while it is new.</summary>
    [Stored, AtLeast(2)] public string[] FriendTipText = [];
}
