using NetMsg.CardBattle;

namespace Kelvarin.Rules;

/// <summary>The set-up of a battle between two players, from its announcement until both names and heads are known.</summary>
public sealed class AnnouncedBattle
{
    readonly FighterInfo[] _fighters;

    /// <param name="row">Stays as it is; a copy is filled.</param>
    public AnnouncedBattle(BattleInitData row, EnterBattleFieldP announcement)
    {
        _fighters = [announcement.Offensive, announcement.Defensive];
        Setup = row.Copy();
        (Setup.BattleId, Setup.Seed, Setup.Offensive) = (announcement.BattleId, announcement.Seed, announcement.Offensive.PlayerId);
    }

    public BattleInitData Setup { get; }

    public bool IsComplete => Setup.Fighters.TrueForAll(fighter => fighter.PlayerId != 0);

    /// <summary>Fills the side of this player; anybody else is ignored.</summary>
    public void Introduce(long playerId, string name, int head)
    {
        int side = Array.FindIndex(_fighters, fighter => fighter.PlayerId == playerId);
        if (side < 0) return;
        var entry = Setup.Fighters[side];
        (entry.PlayerId, entry.Name, entry.Head, entry.Type) = (playerId, name, head, (FighterType)side);
        (entry.Decks, entry.Hands) = ([.. _fighters[side].Decks], []);
    }
}
