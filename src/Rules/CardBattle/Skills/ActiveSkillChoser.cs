using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>One choice that a skill asks of its player.</summary>
public abstract class ActiveSkillChoser(long playerId)
{
    /// <summary>How many picks.</summary>
    public int Number { get; init; } = 1;

    protected long PlayerId { get; } = playerId;

    /// <summary>An empty parameter of the kind that the picks go into.</summary>
    public abstract SkillParameter MakeSkillParameter();

    /// <summary>Shows the candidates.</summary>
    public abstract void Execute(ISkillSelector selector);

    /// <summary>Whether the parameter holds as many picks as wanted, all of them candidates.</summary>
    public abstract bool Accepts(SkillParameter parameter);

    private protected bool Accepts(List<int> picks, List<int> candidates)
    {
        if (picks.Count != Number) return false;
        foreach (int pick in picks)
        {
            if (!candidates.Contains(pick)) return false;
        }
        return true;
    }
}

/// <summary>Positions with a card.</summary>
public sealed class ActiveSkillCardChoser(long playerId, List<int> fields) : ActiveSkillChoser(playerId)
{
    public List<int> Fields { get; } = fields;

    public override SkillParameter MakeSkillParameter() => new SkillCardParameter(PlayerId, []);

    public override void Execute(ISkillSelector selector) => selector.ShowSelect(this);

    public override bool Accepts(SkillParameter parameter) => parameter is SkillCardParameter card && Accepts(card.Cards, Fields);
}

public sealed class ActiveSkillFieldChoser(long playerId, List<int> fields) : ActiveSkillChoser(playerId)
{
    public List<int> Fields { get; } = fields;

    public override SkillParameter MakeSkillParameter() => new SkillFieldParameter(PlayerId, []);

    public override void Execute(ISkillSelector selector) => selector.ShowSelect(this);

    public override bool Accepts(SkillParameter parameter) => parameter is SkillFieldParameter field && Accepts(field.Fields, Fields);
}

/// <summary>Rows of the whole board, 0 to 3.</summary>
public sealed class ActiveSkillRowChoser(long playerId, List<int> rows) : ActiveSkillChoser(playerId)
{
    public List<int> Rows { get; } = rows;

    public override SkillParameter MakeSkillParameter() => new SkillRowParameter(PlayerId, []);

    public override void Execute(ISkillSelector selector) => selector.ShowSelect(this);

    public override bool Accepts(SkillParameter parameter) => parameter is SkillRowParameter row && Accepts(row.Rows, Rows);
}

public sealed class ActiveSkillColumnChoser(long playerId, Camp camp, List<int> columns, bool includeCrystal) : ActiveSkillChoser(playerId)
{
    public Camp Camp { get; } = camp;

    public List<int> Columns { get; } = columns;

    public bool IncludeCrystal { get; } = includeCrystal;

    public override SkillParameter MakeSkillParameter() => new SkillColumnParameter(PlayerId, []);

    public override void Execute(ISkillSelector selector) => selector.ShowSelect(this);

    public override bool Accepts(SkillParameter parameter) => parameter is SkillColumnParameter column && Accepts(column.Columns, Columns);
}

/// <summary>Where the player aims a skill: shows the candidates of one choice after the other and collects the picks.</summary>
public interface ISkillSelector
{
    void Display(Card card);

    void ShowSelect(ActiveSkillCardChoser choser);
    void ShowSelect(ActiveSkillFieldChoser choser);
    void ShowSelect(ActiveSkillRowChoser choser);
    void ShowSelect(ActiveSkillColumnChoser choser);

    void OnFieldSelect(int position);
    void OnRowSelect(int row);
    void OnColumnSelect(int column);

    /// <summary>Every choice is made.</summary>
    bool IsComplete { get; }

    /// <summary>Hands the picks over, once.</summary>
    List<SkillParameter> Parameters { get; }
}
