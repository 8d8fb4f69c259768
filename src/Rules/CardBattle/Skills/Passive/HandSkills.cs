using Kelvarin.Rules;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

// Skills that bring a card back to the hand, and two cards that are nothing but strong.

public sealed class Skill11(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        if (Fighter.Graveyard.Count == 0) return;
        PostRender();
        Fighter.Resurrection(Server.RandomIndex(Fighter.Graveyard));
    }
}

public sealed class Skill31(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        List<int> indexes = [];
        for (int i = 0; i < Fighter.Graveyard.Count; i++)
        {
            var card = Server.Tables.CardOfSkin(Fighter.Graveyard[i]);
            if (card.Attack == 1 && card.Property == CardProperty.Thunder) indexes.Add(i);
        }
        if (indexes.Count == 0) return;
        PostRender();
        Fighter.Resurrection(indexes[Server.RandomIndex(indexes)]);
    }
}

public sealed class Skill53(Card owner) : PassiveSkill(owner)
{
    protected override void Act() { }
}

public sealed class Skill54(Card owner) : PassiveSkill(owner)
{
    protected override void Act() { }
}

public sealed class Skill71(Card owner) : PassiveSkill(owner)
{
    protected override void Act()
    {
        if (Owner.Health <= 0) return;
        PostRender();
        Owner.Field.ReCallCard();
    }
}
