/*
 * Lets a player pick any of three columns, while the computer picks among those with the most
 * enemy cards. Subclasses supply only Apply, which receives the column once ActiveSkill.Use has
 * accepted it.
 */
using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>A skill aimed at the enemy's cards of one column.</summary>
public abstract class EnemyColumnSkill(Card owner) : ActiveSkill(owner)
{
    protected abstract void Apply(int column);

    public sealed override List<ActiveSkillChoser> GetChoser() =>
        [new ActiveSkillColumnChoser(Fighter.PlayerId, Camp.Enemy, [0, 1, 2], includeCrystal: false)];

    /// <summary>A column with the most cards.</summary>
    public sealed override List<SkillParameter>? GetAIParameters()
    {
        List<int> best = [];
        // Starting at 1 rules out empty columns. Counts of 1, 2 and 2 first add column 0, then
        // clear it for column 1 and add column 2 as a tie.
        int most = 1;
        for (int column = 0; column < Board.ColumnNum; column++)
        {
            int cards = Board.GetColumnCards(Fighter, Camp.Enemy, column).ToGroup().Count;
            if (cards < most) continue;
            if (cards > most) best.Clear();
            most = cards;
            best.Add(column);
        }
        return best.Count == 0 ? null : [new SkillColumnParameter(Enemy.PlayerId, [best[Server.Agent.Choices.Range(0, best.Count)]])];
    }

    protected sealed override void InnerUse(UseSkill use) => Apply(((SkillColumnParameter)use.Parameters[0]).Columns[0]);
}
