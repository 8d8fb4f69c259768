using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>The icon of each currency.</summary>
public sealed partial class MoneyCfg
{
    [Stored, Sprite] public string Gold = "";
    [Stored, Sprite] public string Diamond = "";
    [Stored, Sprite] public string DuelCoin = "";

    /// <summary>An empty name for any other value.</summary>
    public string this[MoneyType type] => type switch
    {
        MoneyType.Gold => Gold,
        MoneyType.Diamond => Diamond,
        MoneyType.DuelCoin => DuelCoin,
        _ => "",
    };
}
