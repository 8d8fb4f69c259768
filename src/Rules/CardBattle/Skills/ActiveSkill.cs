using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>A skill that its owner's player uses, once each time it is armed.</summary>
public abstract class ActiveSkill : Skill
{
    bool _isUsed;
    int _round;

    protected ActiveSkill(Card owner) : base(owner) => _round = Server.Round;

    public bool CanUse => !_isUsed && !IsSilent && _round == Server.Round;

    /// <summary>Arms the skill for this round.</summary>
    public sealed override void Trigger()
    {
        _isUsed = false;
        _round = Server.Round;
    }

    /// <summary>What the player has to choose, in order, with the candidates of this moment.</summary>
    public abstract List<ActiveSkillChoser> GetChoser();

    /// <summary>The targets that the computer chooses; null when the skill isn't worth using now.</summary>
    public virtual List<SkillParameter>? GetAIParameters() => null;

    /// <summary>A marked card is offered to a marking skill, so that the screen can say why it is refused.</summary>
    public bool WouldMarkTwice(int position) => Cfg.IsMarkCard && Board[position].Card is { ShowsMark: true };

    /// <summary>The effect on targets that are known to be candidates.</summary>
    protected abstract void InnerUse(UseSkill use);

    internal void Use(UseSkill use)
    {
        if (!CanUse)
        {
            Server.Refuse($"卡牌{Owner.Cfg.Name}的技能现在不能使用");
            return;
        }
        if (!Accepts(use.Parameters))
        {
            Server.Refuse($"卡牌{Owner.Cfg.Name}的技能目标无效");
            return;
        }
        _round = 0;
        _isUsed = true;
        Server.Render(new RenderUseSkill(Owner.Field.Position, Cfg, use.Parameters));
        InnerUse(use);
    }

    bool Accepts(List<SkillParameter> parameters)
    {
        var chosers = GetChoser();
        if (parameters.Count != chosers.Count) return false;
        for (int i = 0; i < chosers.Count; i++)
        {
            if (!chosers[i].Accepts(parameters[i])) return false;
            if (parameters[i] is SkillCardParameter aim && aim.Cards.Exists(WouldMarkTwice)) return false;
        }
        return true;
    }

    /// <summary>The card chosen by that parameter.</summary>
    private protected Card Target(UseSkill use, int parameter) =>
        Board[((SkillCardParameter)use.Parameters[parameter]).Cards[0]].Card!;

    /// <summary>One of the cards at random, as the computer's choice.</summary>
    private protected SkillParameter Aim(in CardGroup cards)
    {
        var card = cards[Server.Agent.Choices.Range(0, cards.Count)];
        return new SkillCardParameter(card.Fighter.PlayerId, [card.Field.Position]);
    }

    internal override void AddTo(ref StateHash hash)
    {
        base.AddTo(ref hash);
        hash.Add(_isUsed);
        hash.Add(_round);
    }
}
