namespace Kelvarin.Rules;

public enum MatchType { Sport, Rank, Friend }

public static class MatchTypeExtend
{
    /// <summary>Place of the match kind's battle set-up: friend matches share that of normal ones.</summary>
    public static int ToIndex(this MatchType matchType) => matchType is MatchType.Sport or MatchType.Friend ? 0 : 1;
}
