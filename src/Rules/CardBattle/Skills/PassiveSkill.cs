using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>A skill that acts by itself when its time comes.</summary>
public abstract class PassiveSkill(Card owner) : Skill(owner)
{
    public sealed override void Trigger()
    {
        if (!IsSilent) Act();
    }

    protected abstract void Act();

    /// <summary>Raises the skill's display event, before or during its effect.</summary>
    protected void PostRender() => PostRender(default(CardGroup));

    protected void PostRender(Card target)
    {
        var targets = new CardGroup();
        targets.Add(target);
        PostRender(targets);
    }

    protected void PostRender(in CardGroup targets)
    {
        if (!Server.IsWatched) return;
        var cards = targets.ToList();
        Server.Render(new RenderTriggerPassiveSkill(this, Owner.Field.Position, cards, cards.ConvertAll(c => c.Field.Position)));
    }
}
