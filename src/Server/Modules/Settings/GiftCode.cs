namespace Kelvarin.Server;

/// <summary>A code that players pass on. One that is for one player alone is worthless afterwards.</summary>
sealed record GiftCode(string Text, RewardType Type, int Amount, List<int>? Args = null, bool IsSingleUse = false)
{
    public static IReadOnlyDictionary<string, GiftCode> All { get; } =
        EmbeddedTable.Read<GiftCode>("GiftCodes").ToDictionary(code => code.Text, StringComparer.OrdinalIgnoreCase);

    public CompoundReward Reward => new(Type, Args ?? [], Amount);
}

/// <summary>Codes that somebody was first to use.</summary>
sealed partial class SpentCodes
{
    [Stored] public HashSet<string> Texts = [];
}
