/*
 * Acts without asking for a target: each Act works out whom it concerns from the board, the attack
 * context or the hurt context. Those that need cards return before PostRender when there are none,
 * so nothing is shown for an empty effect. Skills that use a context depend on being triggered
 * while it describes the current attack or hurt.
 */
using Kelvarin.Rules;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

// Skills that strike, weaken or hinder the other side.

public sealed class Skill5(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        // Gathered once, so that the cards shown are the same ones that are hurt.
        var front = Board.GetRowCards(Fighter, Camp.Enemy, 0).ToGroup();
        if (front.Count == 0) return;
        PostRender(front);
        foreach (var card in front) Hurt(card, 1);
    }
}

public sealed class Skill13(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        var struck = new CardGroup();
        foreach (var target in Server.AttackContext.Targets)
        {
            // The pattern drops crystals and cards whose health has reached 0, leaving only
            // surviving cards to be weakened.
            if (target is Card { Health: > 0 } card) struck.Add(card);
        }
        if (struck.Count == 0) return;
        PostRender(struck);
        foreach (var card in struck) card.Attack = 1;
    }
}

public sealed class Skill18(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        PostRender();
        Enemy.Crystals[Column].BeHurt();
    }
}

public sealed class Skill19(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        Server.AttackContext.AttackTimes = 2;
        PostRender();
    }
}

public sealed class Skill36(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        var enemies = EnemyCards.ToGroup();
        if (enemies.Count == 0) return;
        PostRender(enemies);
        foreach (var card in enemies) Hurt(card, 1);
    }
}

public sealed class Skill44(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        // Marked cards are left out before the count, so a front row of marked cards alone shows
        // nothing.
        var front = Board.GetRowCards(Fighter, Camp.Enemy, 0).Where(c => c.IsUnmarked);
        if (front.Count == 0) return;
        PostRender(front);
        new Disarm(Owner, front.ToAttachers(), 1).Attach();
    }
}

public sealed class Skill45(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        // Takes cards of both sides, so the owner's own cards are disarmed too unless they are
        // Thunder or marked.
        var cards = AllCards.Where(c => c.IsUnmarked && c.Cfg.Property != CardProperty.Thunder);
        if (cards.Count == 0) return;
        PostRender(cards);
        new Disarm(Owner, cards.ToAttachers(), 1).Attach();
    }
}

public sealed class Skill47(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        // A hurt without a source card leaves nobody to weaken.
        if (Server.HurtContext.Source is not { } source) return;
        PostRender(source);
        source.Attack = 0;
    }
}

public sealed class Skill50(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        // Negated health makes Highest return the weakest, and the loop kills the whole group, not
        // one card drawn from it.
        var weakest = EnemyCards.Highest(c => -c.Health);
        if (weakest.Count == 0) return;
        PostRender(weakest);
        foreach (var card in weakest)
        {
            // Set anew for each card and before its health is cleared; afterwards the amount would
            // read 0.
            Server.HurtContext.Set(Owner, card.Health, ignorePassive: false);
            card.Health = 0;
        }
    }
}

public sealed class Skill60(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        // The attack's target collection is edited in place, which is why nothing is assigned back
        // at the end.
        var targets = Server.AttackContext.Targets;
        targets.Clear();
        foreach (var card in Board.GetColumnCards(Fighter, Camp.Enemy, Column)) targets.Add(card);
        // With no enemy card in the column, a card that isn't a guard goes for the crystal there.
        // A guard is left with no targets, and nothing is shown.
        if (targets.Count == 0 && !Owner.IsGuard) targets.Add(Server.NextTurnFighter.Crystals[Column]);
        if (targets.Count > 0) PostRender();
    }
}

public sealed class Skill62(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        var others = AllCards.Except(Owner);
        if (others.Count == 0) return;
        PostRender(others);
        foreach (var card in others) Hurt(card, 1);
    }
}

public sealed class Skill64(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        PostRender();
        // Walks only the front row, because each exchange already handles the position behind;
        // going over the back row as well would undo the swaps.
        foreach (int front in Board.GetFighterRowPositions(Fighter, Camp.Enemy, 0))
            Board.ExchangeCards(front, Board[front].GetBackPosition());
    }
}
