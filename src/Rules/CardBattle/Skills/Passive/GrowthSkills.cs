using Kelvarin.Rules;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

// Skills that raise health or attack on their own side.

public sealed class Skill7(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        int front = Owner.Field.GetFrontPosition();
        if (front < 0 || Board[front].Card is not { } card) return;
        PostRender(card);
        card.Attack += 2;
    }
}

public sealed class Skill9(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        int thunder = OwnCards.Where(c => c.Cfg.Property == CardProperty.Thunder).Count;
        if (thunder == 0) return;
        PostRender();
        Owner.Attack += 2 * thunder;
    }
}

public sealed class Skill16(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        var fire = Board.GetRowCards(Owner.Field.PositionToAbsoluteRow()).Except(Owner).Where(c => c.Cfg.Property == CardProperty.Fire);
        if (fire.Count == 0) return;
        PostRender(fire);
        foreach (var card in fire) card.Attack += 2;
    }
}

public sealed class Skill26(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        var others = OwnCards.Except(Owner);
        if (others.Count == 0) return;
        PostRender(others);
        foreach (var card in others) card.Health++;
    }
}

public sealed class Skill28(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        int health = Math.Min(Owner.Health + 2, Owner.Cfg.Hp);
        if (health == Owner.Health) return;
        PostRender();
        Owner.Health = health;
    }
}

public sealed class Skill35(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        if (AllCards.Except(Owner).Where(c => c.Cfg.Property == CardProperty.Poison).Count > 0) return;
        PostRender();
        Owner.Attack += 3;
    }
}

public sealed class Skill37(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        if (OwnCards.Except(Owner).Where(c => !c.IsGuard).Count > 0) return;
        PostRender();
        Owner.Attack++;
        Owner.Health++;
    }
}

public sealed class Skill43(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        var thunder = OwnCards.Except(Owner).Where(c => c.Cfg.Property == CardProperty.Thunder);
        if (thunder.Count == 0) return;
        PostRender(thunder);
        foreach (var card in thunder) card.Health += 2;
    }
}

public sealed class Skill52(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        PostRender();
        Owner.Health += 2;
    }
}

public sealed class Skill56(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        if (AllCards.Except(Owner).Where(c => c.Cfg.Property == CardProperty.Fire).Count < 2) return;
        PostRender();
        Owner.Attack += 2;
    }
}

public sealed class Skill58(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        PostRender();
        Owner.Attack++;
    }
}

public sealed class Skill63(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        int ice = AllCards.Except(Owner).Where(c => c.Cfg.Property == CardProperty.Ice).Count;
        if (ice == 0) return;
        PostRender();
        Owner.Health += 2 * ice;
    }
}

/// <summary>No card has this skill yet.</summary>
public sealed class SKill65(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        int ice = AllCards.Except(Owner).Where(c => c.Cfg.Property == CardProperty.Ice).Count;
        if (ice == 0) return;
        PostRender();
        Owner.Attack += 2 * ice;
    }
}
