using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>One choice that a skill asks of its player.</summary>
public abstract class ActiveSkillChoser(long playerId, List<int> candidates)
{
    /// <summary>How many picks.</summary>
    public int Number => 1;

    public List<int> Candidates { get; } = candidates;

    protected long PlayerId { get; } = playerId;

    /// <summary>An empty parameter of the kind that the picks go into.</summary>
    public abstract SkillParameter MakeSkillParameter();

    /// <summary>The picks in a parameter; null when it is of another kind.</summary>
    public abstract List<int>? Picks(SkillParameter parameter);

    /// <summary>Shows the candidates.</summary>
    public abstract void Execute(ISkillSelector selector);

    /// <summary>Whether the parameter holds as many picks as wanted, all of them candidates.</summary>
    public bool Accepts(SkillParameter parameter) =>
        Picks(parameter) is { } picks && picks.Count == Number && picks.TrueForAll(Candidates.Contains);
}

/// <summary>Positions with a card.</summary>
public sealed class ActiveSkillCardChoser(long playerId, List<int> fields) : ActiveSkillChoser(playerId, fields)
{
    public List<int> Fields => Candidates;

    public override SkillParameter MakeSkillParameter() => new SkillCardParameter(PlayerId, []);

    public override List<int>? Picks(SkillParameter parameter) => (parameter as SkillCardParameter)?.Cards;

    public override void Execute(ISkillSelector selector) => selector.ShowSelect(this);
}

public sealed class ActiveSkillFieldChoser(long playerId, List<int> fields) : ActiveSkillChoser(playerId, fields)
{
    public List<int> Fields => Candidates;

    public override SkillParameter MakeSkillParameter() => new SkillFieldParameter(PlayerId, []);

    public override List<int>? Picks(SkillParameter parameter) => (parameter as SkillFieldParameter)?.Fields;

    public override void Execute(ISkillSelector selector) => selector.ShowSelect(this);
}

/// <summary>Rows of the whole board, 0 to 3.</summary>
public sealed class ActiveSkillRowChoser(long playerId, List<int> rows) : ActiveSkillChoser(playerId, rows)
{
    public List<int> Rows => Candidates;

    public override SkillParameter MakeSkillParameter() => new SkillRowParameter(PlayerId, []);

    public override List<int>? Picks(SkillParameter parameter) => (parameter as SkillRowParameter)?.Rows;

    public override void Execute(ISkillSelector selector) => selector.ShowSelect(this);
}

public sealed class ActiveSkillColumnChoser(long playerId, Camp camp, List<int> columns, bool includeCrystal)
    : ActiveSkillChoser(playerId, columns)
{
    public Camp Camp { get; } = camp;

    public List<int> Columns => Candidates;

    public bool IncludeCrystal { get; } = includeCrystal;

    public override SkillParameter MakeSkillParameter() => new SkillColumnParameter(PlayerId, []);

    public override List<int>? Picks(SkillParameter parameter) => (parameter as SkillColumnParameter)?.Columns;

    public override void Execute(ISkillSelector selector) => selector.ShowSelect(this);
}
