namespace Kelvarin.Server;

/// <summary>A gift code. A single-use code can be redeemed by only one player.</summary>
sealed record GiftCode(string Text, RewardType Type, int Amount, List<int>? Args = null, bool IsSingleUse = false)
{
    public static IReadOnlyDictionary<string, GiftCode> All { get; } =
        EmbeddedTable.Read<GiftCode>("GiftCodes").ToDictionary(code => code.Text, StringComparer.OrdinalIgnoreCase);

    public CompoundReward Reward => new(Type, Args ?? [], Amount);
}

/// <summary>The single-use codes that have been redeemed.</summary>
sealed partial class SpentCodes
{
    [Stored] public HashSet<string> Texts = [];
}
