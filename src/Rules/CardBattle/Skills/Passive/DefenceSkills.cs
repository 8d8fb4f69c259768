using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

// Skills that protect the owner, mostly by changing the hurt before it lands.

public sealed class Skill6(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        PostRender();
        Owner.CanBeMark = false;
    }
}

public sealed class Skill25(Card owner) : PassiveSkill(owner)
{
    int _times = 1;

    internal override void WhenTurnBegin(long playerId)
    {
        if (playerId == Fighter.PlayerId) _times = 1;
    }

    protected override void Act()
    {
        if (_times == 0 || Server.HurtContext.IgnorePassive) return;
        _times--;
        Server.HurtContext.Damage = 0;
        PostRender();
    }

    internal override void AddTo(ref StateHash hash)
    {
        base.AddTo(ref hash);
        hash.Add(_times);
    }
}

public sealed class Skill29(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        Server.HurtContext.Damage = 1;
        PostRender();
    }
}

public sealed class Skill38(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        if (Server.HurtContext.IgnorePassive || Server.HurtContext.Damage <= 1) return;
        Server.HurtContext.Damage = 0;
        PostRender();
    }
}

public sealed class Skill41(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        if (Server.HurtContext.IgnorePassive || OwnCards.Except(Owner).Where(c => !c.IsGuard).Count > 0) return;
        Server.HurtContext.Damage = 0;
        PostRender();
    }
}
