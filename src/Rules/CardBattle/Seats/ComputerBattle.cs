using Kelvarin.Rules;
using Script.UI.CardBattle.Servers;

namespace Script.UI.CardBattle.Agents;

/// <summary>The player of this device, as the fighter of a battle against the computer. The deck holds skin ids.</summary>
public readonly record struct LocalPlayer(long PlayerId, string Name, int Head, IReadOnlyList<int> Deck);

public static class ComputerBattle
{
    /// <summary>
    /// Fills a copy of a table row for one battle. The time becomes its id and seed. The local player moves first if the row names no first
    /// player or the draw picks the local player.
    /// </summary>
    public static BattleInitData Prepare(BattleInitData row, in LocalPlayer player, int time, bool shuffle, BattleRandom random)
    {
        var setup = row.Copy();
        setup.BattleId = setup.Seed = time;
        if (setup.RandomOffensive) setup.Offensive = setup.Fighters[random.Range(0, setup.Fighters.Count)].PlayerId;
        if (setup.Offensive == 0) setup.Offensive = player.PlayerId;
        foreach (var fighter in setup.Fighters)
        {
            if (fighter.RealPlayer) (fighter.PlayerId, fighter.Name, fighter.Head) = (player.PlayerId, player.Name, player.Head);
            if (fighter is { RealPlayer: true, UseOwner: true }) fighter.Decks = [.. player.Deck];
            if (shuffle && (fighter.UseOwner || !fighter.RealPlayer)) random.Shuffle(fighter.Decks);
            fighter.Type = fighter.PlayerId == setup.Offensive ? FighterType.Offensive : FighterType.Defensive;
        }
        return setup;
    }
}
