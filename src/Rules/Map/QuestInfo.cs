using System.Collections.Specialized;
using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum DailyQuestState { UnCompleted, Completed, Rewarded }

/// <summary>The day's quest on the map: monsters to beat, and a reward for all of them.</summary>
public sealed partial class QuestInfo
{
    /// <summary>Monsters of a quest, and icons of the quest page.</summary>
    public const int Size = 3;

    /// <summary>Ids of the monsters, in the order of the quest page.</summary>
    [Stored] public List<int> Dragons = [];

    [Stored] int _state;

    /// <summary>Bit i + 1 is set when monster i has been beaten, and the bit after the last one when the reward was claimed.</summary>
    public BitVector32 State
    {
        get => new(_state);
        set => _state = value.Data;
    }

    int RewardBit => 1 << (Dragons.Count + 1);

    public bool IsRewarded => (_state & RewardBit) != 0;

    public bool IsBeaten(int index) => (_state & 1 << (index + 1)) != 0;

    /// <summary>How many of the monsters have been beaten.</summary>
    public int Beaten => Enumerable.Range(0, Dragons.Count).Count(IsBeaten);

    public DailyQuestState GetState() =>
        Beaten < Dragons.Count ? DailyQuestState.UnCompleted
        : IsRewarded ? DailyQuestState.Rewarded
        : DailyQuestState.Completed;

    /// <summary>Does nothing if the quest doesn't ask for this monster.</summary>
    public void MarkBeaten(int monsterId)
    {
        int index = Dragons.IndexOf(monsterId);
        if (index >= 0) _state |= 1 << (index + 1);
    }

    public void MarkRewarded() => _state |= RewardBit;
}
