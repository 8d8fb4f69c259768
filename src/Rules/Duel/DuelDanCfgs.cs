using Kelvarin.Data;
using NetMsg.Player;
using Script.AOT.Jsons;

namespace Kelvarin.Rules;

public enum DanType { BlueDragon, SliverDragon, GoldDragon, Legend, Master, DuelKing }

public enum StarType { Blue, Gold }

public enum SeasonRwdType { Diamond, Card }

public sealed partial class DuelDanCfg
{
    [Stored] public string DanName = "";
    [Stored] public StarType StarType;
    [Stored, Sprite] public string DanIcon = "";
    [Stored] public int CoinAmount;
    [Stored] public int DuelAmount;
    [Stored] public SeasonRwdType SeasonRwd;

    /// <summary>What the season gives, or what replaces a skin that the player has.</summary>
    [Stored] public int DiamondAmount;
    [Stored] public int SkinId;
}

/// <summary>A rank as players read it: tier, numeral of the sub-tier and stars.</summary>
public readonly record struct Dan(DanType Type, string RomanSuff, int StarNum);

public sealed partial class DuelDanCfgs : ScriptIdCfg<DuelDanCfg>
{
    const int SubTiers = 3;
    const int LimitedTiers = 5;

    [Stored, Sprite] public string[] StarIcons = [];
    [Stored] public Color[] NameColors = [];
    [Stored, AtLeast(3)] public string[] RomanSuffix = [];

    /// <summary>Score of one sub-tier.</summary>
    [Stored] public int DanCriterion;

    /// <summary>Score of a win, and of a star.</summary>
    [Stored] public int WinScore;
    [Stored] public int LostScore;

    /// <summary>The score from which on players are duel kings.</summary>
    public int KingScore => LimitedTiers * SubTiers * DanCriterion;

    public DuelDanCfg? this[DanType dan] => this[(int)dan + 1];

    /// <summary>Five tiers of three sub-tiers; above them stars count without limit.</summary>
    public Dan CalculateDan(int score)
    {
        if (score >= KingScore) return new(DanType.DuelKing, "", (score - KingScore) / WinScore + 1);
        int sub = score / DanCriterion;
        return new((DanType)(sub / SubTiers), RomanSuffix[sub % SubTiers], score % DanCriterion / WinScore + 1);
    }

    /// <summary>Returns a mail's rewards as they are given now: diamonds replace a season's skin that is owned already.</summary>
    /// <param name="rewards">A JSON array, like the result.</param>
    public string ReplaceOwnedSkins(string rewards, Predicate<int> ownsSkin)
    {
        return JsonRecords.Write<CompoundRewardWrapper[]>([.. (JsonRecords.Read<CompoundRewardWrapper[]>(rewards) ?? []).Select(Replace)]);

        CompoundRewardWrapper Replace(CompoundRewardWrapper reward) =>
            reward is { Type: RewardType.Skin, Args: [var skin, ..] } && ownsSkin(skin)
                && Table.FirstOrDefault(row => row.SeasonRwd == SeasonRwdType.Card && row.SkinId == skin) is { } rank
                ? new() { RTValue = (int)RewardType.Diamond, Amount = rank.DiamondAmount }
                : reward;
    }

    /// <summary>The score after a ranked match. A tie counts as lost.</summary>
    public int ChangeScore(int score, bool isWon) => Math.Max(0, score + (isWon ? WinScore : -LostScore));

    /// <summary>The score with which a new season begins: half of the old one, down to the start of a sub-tier.</summary>
    public int InheritScore(int score) => score / 2 / DanCriterion * DanCriterion;
}
