using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>A skill aimed at one empty position of a side.</summary>
public abstract class PositionSkill(Card owner) : ActiveSkill(owner)
{
    protected abstract Fighter Side { get; }

    protected abstract void Apply(int position);

    public sealed override List<ActiveSkillChoser> GetChoser()
    {
        List<int> positions = [];
        foreach (int position in Side.GetPositions())
        {
            if (Board[position].Card is null) positions.Add(position);
        }
        return [new ActiveSkillFieldChoser(Fighter.PlayerId, positions)];
    }

    protected sealed override void InnerUse(UseSkill use) => Apply(((SkillFieldParameter)use.Parameters[0]).Fields[0]);
}
