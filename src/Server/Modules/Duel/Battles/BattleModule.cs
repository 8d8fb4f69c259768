using NetMsg.Card;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Server;

/// <summary>A side of a battle. The deck holds skin ids.</summary>
readonly record struct Contestant(long PlayerId, List<int> Deck);

/// <summary>
/// Runs the battles between players, and those of a player against a bot. They live in memory only: when the services end, nobody has
/// lost.
/// </summary>
sealed class BattleModule : Module
{
    /// <summary>The client listens for the announcement only once its matching panel is open.</summary>
    const int AnnounceDelay = 2;

    /// <summary>What the clients need from the announcement to the first card: loading the scene, and the coin toss.</summary>
    const int LoadingTime = 8, CoinToss = 4;

    readonly List<HostedBattle> _battles = [];
    readonly Dictionary<long, HostedBattle> _byPlayer = [];
    BattleTables? _tables;
    int _lastId;

    /// <summary>Called after each operation that is sent to the clients.</summary>
    public event Action<HostedBattle, Operation>? Echoed;

    BattleTables Tables => _tables ??= new(Table<CardCfgs>(), Table<CardSkinCfgs>(), Table<CardSkillCfgs>(), Table<CardBuffCfgs>(),
        Table<CardAIInitCfgs>());

    public bool IsInBattle(long playerId) => _byPlayer.ContainsKey(playerId);

    /// <summary>Pairs two sides. Their clients are told two seconds later.</summary>
    public void Open(Rules.MatchType type, Contestant one, Contestant other)
    {
        var random = World.Random;
        if (random.Next(2) == 0) (one, other) = (other, one);
        var (offensive, defensive) = (Shuffle(one), Shuffle(other));
        var announcement = new EnterBattleFieldP(++_lastId, random.Next(), offensive, defensive);

        var announced = new AnnouncedBattle(Table<CardBattleInitCfgs>()[type]!, announcement);
        foreach (var side in (Contestant[])[one, other]) announced.Introduce(side.PlayerId, "", 0);
        var setup = announced.Setup;
        setup.PickDuration += CoinToss;
        foreach (var fighter in setup.Fighters) fighter.RealPlayer = Bots.Find(fighter.PlayerId) is null;

        var battle = new HostedBattle(type, setup, Tables, new SimulatedClock(World.Now), Table<CardBattleCfg>().EmojisPlayer.Length, Echo);
        _battles.Add(battle);
        foreach (var fighter in setup.Fighters.Where(fighter => fighter.RealPlayer)) _byPlayer[fighter.PlayerId] = battle;
        battle.After(AnnounceDelay, () =>
        {
            battle.IsAnnounced = true;
            foreach (long id in battle.PlayerIds) World.FindOnline(id)?.Push(announcement);
        });
        battle.After(AnnounceDelay + LoadingTime, battle.Start);
    }

    FighterInfo Shuffle(Contestant side) => new(side.PlayerId, [.. World.Random.Shuffled(side.Deck)]);

    /// <summary>
    /// Takes a player out of a battle that hasn't been announced yet, and lets the other side wait on. Returns false if there is none, or
    /// if it is too late.
    /// </summary>
    public bool CallOff(Player player)
    {
        if (_byPlayer.GetValueOrDefault(player.Id) is not { IsAnnounced: false } battle) return false;
        Forget(battle);
        if (World.FindOnline(battle.PlayerIds.First(id => id != player.Id)) is not { } other) return true;
        if (battle.Type == Rules.MatchType.Rank) World.Module<RankedModule>().Wait(other);
        else if (battle.Type == Rules.MatchType.Sport) World.Module<MatchModule>().Wait(other);
        else other.Push(new NoticeCancelInviteP());
        return true;
    }

    void Echo(HostedBattle battle, Operation operation)
    {
        foreach (long id in battle.PlayerIds) World.FindOnline(id)?.Push(new NoticeOperationP(operation));
        Echoed?.Invoke(battle, operation);
    }

    public void Operate(Player player, ReqOperationQ request)
    {
        if (_byPlayer.GetValueOrDefault(player.Id) is { } battle && battle.InitData.BattleId == request.BattleId)
            Run(battle, () => battle.Request(player.Id, request.Operation));
    }

    public override void OnWorldTick()
    {
        foreach (var battle in (HostedBattle[])[.. _battles])
        {
            if (World.HasClockJumped) battle.SetClock(World.Now);
            else Run(battle, () => battle.RunTo(World.Now));
        }
    }

    public override void OnLogout(Player player)
    {
        if (CallOff(player) || _byPlayer.GetValueOrDefault(player.Id) is not { } battle) return;
        if (World.IsClosing) Forget(battle);
        else Run(battle, () => battle.Leave(player.Id));
    }

    /// <summary>
    /// A failed work item rolls back the state but not a battle in memory, so an exception must not leave here: it ends this battle as a
    /// tie.
    /// </summary>
    void Run(HostedBattle battle, Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Battle {battle.InitData.BattleId} ends as a tie");
            Forget(battle);
            Echo(battle, new GameOver(0));
            Settle(battle, loserId: 0);
            return;
        }
        if (!battle.Server.IsOver || !_battles.Contains(battle)) return;
        Forget(battle);
        Settle(battle, battle.Server.LosterId);
    }

    void Forget(HostedBattle battle)
    {
        battle.Stop();
        _battles.Remove(battle);
        foreach (long id in battle.PlayerIds) _byPlayer.Remove(id);
    }

    void Settle(HostedBattle battle, long loserId)
    {
        foreach (long id in battle.PlayerIds)
        {
            var result = loserId == 0 ? BattleResult.Tie : loserId == id ? BattleResult.Lost : BattleResult.Win;
            if (battle.Type == Rules.MatchType.Rank) World.Module<RankedModule>().Settle(id, result);
            if (battle.Type == Rules.MatchType.Sport && World.FindPlayer(id) is { } player)
                World.Module<MatchModule>().Settle(player, result);
        }
    }

    [Command("ends the player's battle as won or lost")]
    public void EndBattle(Player player, BattleResult result)
    {
        if (_byPlayer.GetValueOrDefault(player.Id) is not { IsAnnounced: true } battle)
            throw new InvalidOperationException("the player isn't in a battle");
        long loserId = result switch
        {
            BattleResult.Win => battle.PlayerIds.First(id => id != player.Id),
            BattleResult.Lost => player.Id,
            _ => 0,
        };
        Run(battle, () => battle.Leave(loserId));
    }
}
