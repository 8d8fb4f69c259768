using NetMsg.Map;

namespace Kelvarin.Game;

/// <summary>What a fight brings if it is won. The characters of the fighters raise it.</summary>
public sealed class FightReward
{
    public int MonsterId { get; init; }
    public int Gold { get; set; }

    /// <summary>The base experience, which the dragon in the centre gets.</summary>
    public int Exp { get; init; }

    /// <summary>Experience by dragon, with at most one entry for each.</summary>
    public List<MonsterExpRewardInfo> Exps { get; } = [];

    /// <summary>A copy of the table's entry, so that its number can be raised.</summary>
    public MonsterExtraReward Extra { get; set; } = new();

    public void AddExtraRewardNumber(int number) => Extra.Number += number;

    /// <summary>Adds to the dragon's entry, or appends one.</summary>
    public void AddExp(int dragonId, int exp)
    {
        int index = Exps.FindIndex(entry => entry.DragonId == dragonId);
        if (index < 0) Exps.Add(new(dragonId, exp));
        else Exps[index] = new(dragonId, Exps[index].Exp + exp);
    }
}
