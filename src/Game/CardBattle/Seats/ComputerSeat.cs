using NetMsg.Card;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Game;

/// <summary>The seat of a battle against the computer, which runs on this machine alone.</summary>
public class ComputerSeat : BattleSeat
{
    public ComputerSeat(BattleInitData setup) : base(host => new AIAgent(Player.Current.PlayerId, setup, host)) { }

    protected ComputerSeat(Func<BattleHost, AIAgent> createAgent) : base(createAgent) { }

    /// <summary>Fills a copy of a table row with the player's data and loads the battle. False if it could not be prepared.</summary>
    /// <param name="deckIndex">The player's deck to use, if the row asks for one.</param>
    /// <param name="createSeat">Creates another kind of seat, such as a tutorial's.</param>
    public static async Task<bool> Start(BattleInitData row, int deckIndex, bool shuffle,
        Func<BattleInitData, BattleSeat>? createSeat = null)
    {
        try
        {
            var player = Player.Current;
            var cache = await DynamicCaches.GetPlayerCacheSync(player.PlayerId)
                ?? throw new InvalidOperationException("the player's name and head are unknown");
            List<int> deck = [];
            if (row.Fighters.Exists(fighter => fighter is { RealPlayer: true, UseOwner: true }))
            {
                foreach (int cardId in await player.Card.GetCardGroupInfo(deckIndex)) deck.Add(player.Card.GetCardSKin(cardId));
                if (deck.Count < Fighter.HandLimit) throw new InvalidOperationException($"deck {deckIndex} has only {deck.Count} cards");
            }
            var local = new LocalPlayer(player.PlayerId, cache.Name, cache.Head, deck);
            var setup = ComputerBattle.Prepare(row, local, Gate.ServerTime, shuffle,
                new BattleRandom(World.Current.Random.Next(int.MaxValue)));
            CardBattleLoading.Display(createSeat?.Invoke(setup) ?? new ComputerSeat(setup));
            return true;
        }
        catch (Exception e)
        {
            Log.Exception(e, "Preparing a battle against the computer");
            return false;
        }
    }

    public override void OnReward(BattleResult result, int duelCoin, int material)
    {
        base.OnReward(result, duelCoin, material);
        Gate.Send(new BattleEndQ(result));
    }

    protected override BattleOverPanel GetOverPanel(BoardRenderer board) => board.SportOverAnim;
}
