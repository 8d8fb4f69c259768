using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Agents;

/// <summary>Plays its first two cards where the tutorial wants them, and then no more.</summary>
public sealed class TutorialAI(Agent agent, Fighter fighter) : AI(agent, fighter)
{
    readonly Queue<int> _positions = new([6, 9]);

    protected override bool DefenseCrystals() => false;

    protected override bool FastBreak()
    {
        if (_positions.TryDequeue(out int position)) PlayCard(Fighter.Hands[0], position);
        else EndTurn();
        return true;
    }
}
