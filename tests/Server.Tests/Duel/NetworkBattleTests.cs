using Kelvarin.Battles;
using Kelvarin.Rules;
using Kelvarin.Server;
using NetMsg.Card;
using NetMsg.CardBattle;
using NetMsg.Equip;
using NetMsg.Gate;
using NetMsg.Mail;
using NetMsg.Player;
using NetMsg.Setting;
using NetWorkMsg;
using Script.AOT.Jsons;
using Script.UI.CardBattle.Servers;
using BattleServer = Script.UI.CardBattle.Servers.Server;
using MatchType = Kelvarin.Rules.MatchType;

namespace Kelvarin.Tests;

/// <summary>Battles that the server referees between clients without a screen.</summary>
public sealed class NetworkBattleTests : IDisposable
{
    static readonly List<int> Starter = [4, 6, 13, 35, 56, 58, 1, 25, 28, 54];

    readonly TestServer _server = new();
    readonly List<Client> _clients = [];

    public void Dispose()
    {
        _clients.ForEach(client => client.Line.Dispose());
        _server.Dispose();
    }

    sealed class Client
    {
        public required string Name;
        public required RawClient Line;
        public required long Id;
        public NetworkPlayer? Player;
        public readonly List<ulong> Hashes = [];
        public readonly List<IUnPackable> Seen = [];

        /// <summary>Reads everything that the server has sent so far.</summary>
        public void Read(MatchType type, int seed)
        {
            Line.Send(new HeartQ());
            for (var message = Line.Read(); message is not HeartP; message = Line.Read())
            {
                if (message is EnterBattleFieldP announcement)
                    Player = NetworkPlayer.Enter(announcement, type, Id, seed, operation => Send(announcement.BattleId, operation));
                else if (message is NoticeOperationP echo)
                {
                    Player!.Apply(echo.Operation);
                    Hashes.Add(Player.Server.StateHash);
                }
                else
                {
                    Seen.Add(message);
                }
            }
        }

        public void Send(int battleId, Operation operation) => Line.Send(new ReqOperationQ(battleId, operation));

        public void Send(Operation operation) => Send(Player!.InitData.BattleId, operation);
    }

    Client Join(string name)
    {
        var line = _server.LogInNewPlayer(name);
        _server.Command($"app {name} 8");
        _server.Command($"applevel {name} Duel 3");
        line.Request(new UpgradeCardProgressQ(0));
        line.Request(new SetRankedGroupQ(0, Starter));
        long id = 0;
        _server.Run(() => id = _server.Services.World.Online.Single(player => player.Role.Name == name).Id);
        var client = new Client { Name = name, Line = line, Id = id };
        _clients.Add(client);
        return client;
    }

    /// <summary>Lets time pass second by second, because a jump counts as sleep.</summary>
    void Pass(int seconds)
    {
        for (; seconds > 0; seconds--) Jump(1);
    }

    void Jump(int seconds)
    {
        _server.Clock.Advance(TimeSpan.FromSeconds(seconds));
        _server.Tick();
    }

    static void SignUp(MatchType type, Client client)
    {
        if (type == MatchType.Rank) Assert.Equal(SignRankedResult.Success, client.Line.Request(new SignRankedQ(0)).Result);
        else Assert.Equal(SignMatchResult.Success, client.Line.Request(new SignMatchQ(0, UseStamina: true)).Result);
    }

    /// <summary>Signs both up and brings them to the pick.</summary>
    void Pair(MatchType type, Client one, Client other)
    {
        foreach (var client in (Client[])[one, other])
        {
            client.Player = null;
            client.Hashes.Clear();
            SignUp(type, client);
        }
        Pass(1);
        Pass(2);
        Pass(10);
        foreach (var client in (Client[])[one, other]) client.Read(type, (int)client.Id);
        Assert.Equal(BattleServer.StateType.PickCard, one.Player!.Server.State);
    }

    [Fact, Trait("soak", "duels")]
    public void Clients_and_server_stay_equal_and_agree_on_scores_and_rewards()
    {
        var random = new BattleRandom(Soak.Seed);
        var hashes = new Dictionary<int, List<ulong>>();
        _server.Services.World.Module<BattleModule>().Echoed += (battle, _) =>
        {
            if (!hashes.TryGetValue(battle.InitData.BattleId, out var list)) hashes[battle.InitData.BattleId] = list = [];
            list.Add(battle.Server.StateHash);
        };
        Client[] players = [Join("one"), Join("two")];
        int[] score = new int[2], rankedWins = new int[2], wins = new int[2], coins = new int[2];
        int[] material = [.. players.Select(player => player.Line.Request(new GetEquipBagQ()).Material)];
        var dans = Tables.Load<DuelDanCfgs>();
        int[] rewards = Tables.Load<CardBattleCfg>().GetSystemLvlReward(3);

        int count = Soak.Count(12, 2000);
        for (int battle = 0; battle < count; battle++)
        {
            var type = battle % 2 == 0 ? MatchType.Rank : MatchType.Sport;
            _server.Command("stamina one 100");
            _server.Command("stamina two 100");
            Pair(type, players[0], players[1]);
            while (!players[0].Player!.Server.IsOver || !players[1].Player!.Server.IsOver)
            {
                foreach (var player in players)
                {
                    if (random.Range(0, 4) > 0) player.Player!.Act();
                    if (random.Range(0, 2) == 0) player.Read(type, 0);
                }
                if (random.Range(0, 8) == 0) Pass(random.Range(1, 30));
            }
            int id = players[0].Player!.InitData.BattleId;
            Assert.Equal(hashes[id], players[0].Hashes);
            Assert.Equal(hashes[id], players[1].Hashes);
            hashes.Remove(id);
            long loser = players[0].Player!.Server.LosterId;
            for (int i = 0; i < 2; i++)
            {
                bool isWon = loser != 0 && loser != players[i].Id;
                var result = isWon ? BattleResult.Win : loser == 0 ? BattleResult.Tie : BattleResult.Lost;
                if (isWon) wins[i]++;
                if (isWon && type == MatchType.Rank) rankedWins[i]++;
                if (type == MatchType.Rank) score[i] = dans.ChangeScore(score[i], isWon);
                else coins[i] += rewards[(int)result];
                players[i].Line.Send(new ModifyMaterialQ(1));
                if (type == MatchType.Sport) material[i]++;
            }
        }

        for (int i = 0; i < 2; i++)
        {
            var figures = players[i].Line.Request(new GetWinProbabilityQ());
            Assert.Equal((score[i], rankedWins[i], (count + 1) / 2), (figures.Score, figures.TotalWin, figures.TotalBattle));
            Assert.Equal(coins[i], players[i].Line.Request(new GetCardsInfoQ()).Gold);
            Assert.Equal(material[i], players[i].Line.Request(new GetEquipBagQ()).Material);
            var achievements = players[i].Line.Request(new GetAchievementInfoQ()).Infos;
            Assert.Equal(wins[i], achievements.Find(info => info.AchievementId == (int)AchievementType.CardFightWinTimes)?.Times ?? 0);
        }
    }

    [Fact]
    public void Nobody_moves_for_another_or_declares_the_end()
    {
        var (one, other) = (Join("one"), Join("two"));
        Pair(MatchType.Rank, one, other);
        var dealt = one.Player!.Server.Fighters[one.Id].Decks;
        one.Send(new ChoseCard(one.Id, dealt[^4..], dealt[..^4]));
        foreach (var client in (Client[])[one, other]) client.Player!.Act();
        other.Read(MatchType.Rank, 0);
        one.Read(MatchType.Rank, 0);
        var battle = one.Player.Server;
        Assert.Equal(dealt[..4], battle.Fighters[one.Id].Hands[..4]);
        var (mover, waiter) = battle.TurnFighter.PlayerId == one.Id ? (one, other) : (other, one);
        int before = one.Hashes.Count;

        waiter.Send(new GameOver(mover.Id));
        waiter.Send(new Surrender(mover.Id));
        waiter.Send(new EndTurn(mover.Id));
        waiter.Send(new EndTurn(waiter.Id));
        waiter.Send(new PlayCard(mover.Id, battle.TurnFighter.Hands[0], battle.TurnFighter.FieldOffset));
        waiter.Send(new TurnBegin(0));
        waiter.Send(new FightFinished());
        waiter.Send(new SendEmoji(waiter.Id, 99));
        waiter.Send(mover.Player!.InitData.BattleId + 1, new Surrender(waiter.Id));
        mover.Send(new PlayCard(mover.Id, 99, battle.TurnFighter.FieldOffset));
        waiter.Read(MatchType.Rank, 0);
        one.Read(MatchType.Rank, 0);
        Assert.Equal(before, one.Hashes.Count);

        mover.Send(new EndTurn(mover.Id));
        mover.Send(new EndTurn(mover.Id));
        mover.Read(MatchType.Rank, 0);
        one.Read(MatchType.Rank, 0);
        Assert.Equal(before + 1, one.Hashes.Count);
    }

    /// <summary>A client that stalls loses its turns, and one that leaves loses the battle.</summary>
    [Fact]
    public void A_stalling_or_leaving_opponent_holds_nobody_up()
    {
        var (one, other) = (Join("one"), Join("two"));
        Pair(MatchType.Sport, one, other);
        one.Player!.Act();
        // The machine's clock is put right in mid-battle.
        Jump(-8 * 3600);
        Pass(40);
        one.Read(MatchType.Sport, 0);
        Assert.Equal(1, one.Player.Server.Round);
        for (int i = 0; i < 2; i++)
        {
            Pass(61);
            one.Read(MatchType.Sport, 0);
            one.Player.Act();
            Pass(91);
            one.Read(MatchType.Sport, 0);
        }
        Assert.True(one.Player.Server.Round >= 3);

        other.Line.Dispose();
        for (int i = 0; i < 200 && !one.Player.Server.IsOver; i++)
        {
            Thread.Sleep(10);
            one.Read(MatchType.Sport, 0);
        }
        Assert.Equal(other.Id, one.Player.Server.LosterId);
        Assert.Equal(Tables.Load<CardBattleCfg>().GetSystemLvlReward(3)[0], one.Line.Request(new GetCardsInfoQ()).Gold);
    }

    /// <summary>The opponent, a bot on the same machine, has slept too.</summary>
    [Fact]
    public void A_turn_goes_on_after_the_machine_has_slept()
    {
        var one = Join("one");
        int turn = Tables.Load<CardBattleInitCfgs>()[MatchType.Rank]!.TurnDuration;
        SignUp(MatchType.Rank, one);
        Pass(30);
        while (!IsOwnTurn())
        {
            one.Player!.Act();
            Pass(1);
        }
        // A busy machine takes some seconds of its own for this.
        Pass(turn / 3);
        Jump(600);
        Pass(turn / 3);
        Assert.True(IsOwnTurn());
        for (int seconds = 0; IsOwnTurn(); seconds++)
        {
            Assert.NotEqual(turn, seconds);
            Pass(1);
        }

        // The first one. The fighter changes when a turn ends, and the round when the next begins.
        bool IsOwnTurn()
        {
            one.Read(MatchType.Rank, 0);
            var battle = one.Player!.Server;
            return battle.Round == (one.Player.InitData.Offensive == one.Id ? 1 : 2) && battle.TurnFighter.PlayerId == one.Id;
        }
    }

    /// <summary>The one who stays plays the next who signs up, and the match that never began counts for nobody.</summary>
    [Theory]
    [InlineData(MatchType.Sport, false)]
    [InlineData(MatchType.Sport, true)]
    [InlineData(MatchType.Rank, false)]
    [InlineData(MatchType.Rank, true)]
    public void Withdrawing_before_the_announcement_costs_nobody_the_match(MatchType type, bool leaves)
    {
        var (one, other, third) = (Join("one"), Join("two"), Join("three"));
        SignUp(type, one);
        SignUp(type, other);
        // Pairs them, and is over long before the two seconds until the announcement.
        _server.Tick();
        int material = other.Line.Request(new GetEquipBagQ()).Material;
        other.Line.Send(new ModifyMaterialQ(1));
        if (leaves) LogOut(other);
        else if (type == MatchType.Rank) other.Line.Send(new CancelRankedQ());
        else Assert.True(other.Line.Request(new CancelMatchSignQ(ByAi: false)).Success);
        if (!leaves) other.Read(type, 0);

        SignUp(type, third);
        Pass(1);
        Pass(2);
        one.Read(type, 0);
        third.Read(type, 0);
        Assert.Equal(one.Player!.InitData.BattleId, third.Player!.InitData.BattleId);
        Assert.Null(other.Player);
        Assert.Equal(0, one.Line.Request(new GetWinProbabilityQ()).TotalBattle);
        Assert.Equal(0, one.Line.Request(new GetCardsInfoQ()).Gold);
        Assert.Equal((100, material), (LogInAgain(other).Stamina, other.Line.Request(new GetEquipBagQ()).Material));
    }

    /// <summary>The battle counts for the old season's reward, and the ladder already shows the new season.</summary>
    [Fact]
    public void A_season_may_end_during_a_battle()
    {
        var (one, other) = (Join("one"), Join("two"));
        var dans = Tables.Load<DuelDanCfgs>();
        _server.Command("rankscore one 390");
        Pair(MatchType.Rank, one, other);
        _server.Command("endseason");
        other.Send(new Surrender(other.Id));
        other.Read(MatchType.Rank, 0);
        one.Read(MatchType.Rank, 0);
        Assert.Equal(other.Id, one.Player!.Server.LosterId);

        int final = dans.ChangeScore(390, isWon: true), inherited = dans.InheritScore(final);
        Assert.Equal(final, one.Line.Request(new GetWinProbabilityQ()).Score);
        var ladder = one.Line.Request(new GetRankedGameRanksQ(50, 50)).Ranks;
        Assert.Equal(inherited, ladder.Single(entry => entry.PlayerId == one.Id).Score);
        LogInAgain(one);
        var figures = one.Line.Request(new GetWinProbabilityQ());
        Assert.Equal((true, inherited, 0, 1), (figures.IsNewSession, figures.Score, figures.SessionBattle, figures.TotalBattle));
    }

    /// <summary>The first mail is still unopened when the second season ends.</summary>
    [Fact]
    public void A_seasons_skin_is_given_once_and_diamonds_after_that()
    {
        var (one, other) = (Join("one"), Join("two"));
        for (int season = 0; season < 2; season++)
        {
            _server.Command("rankscore one 1300");
            Pair(MatchType.Rank, one, other);
            other.Send(new Surrender(other.Id));
            other.Read(MatchType.Rank, 0);
            _server.Command("endseason");
            LogInAgain(one);
        }
        one.Line.Send(new GetAllMailRewardQ());
        var mails = one.Line.Request(new GetMailQ(0, 2)).Mails;
        Assert.Equal([RewardType.Diamond, RewardType.Skin],
            mails.Select(mail => JsonRecords.Read<CompoundRewardWrapper[]>(mail.Reward)![^1].Type));
    }

    [Fact]
    public void Killed_services_cost_nobody_a_match()
    {
        var (one, other) = (Join("one"), Join("two"));
        Pair(MatchType.Sport, one, other);
        _server.Restart();
        foreach (var client in (Client[])[one, other]) Assert.Equal(100, LogInAgain(client).Stamina);
    }

    LoginInfoP LogInAgain(Client client)
    {
        client.Line.Dispose();
        client.Line = _server.LogInAgain(client.Name);
        return client.Line.Read<LoginInfoP>();
    }

    void LogOut(Client client)
    {
        client.Line.Dispose();
        for (bool isOnline = true; isOnline; Thread.Sleep(5))
            _server.Run(() => isOnline = _server.Services.World.FindOnline(client.Id) is not null);
    }

    /// <summary>
    /// Steps: Invite, Cancel, Phone call at the inviter, Accept, Refuse. The result is what the two are told last, and whether there is a
    /// battle.
    /// </summary>
    [Theory]
    [InlineData("IA", true)]
    [InlineData("IR", false)]
    [InlineData("ICA", false)]
    [InlineData("IAC", false)]
    [InlineData("IRC", false)]
    [InlineData("IPA", false)]
    [InlineData("A", false)]
    public void An_invitation_leaves_nobody_waiting(string steps, bool fights)
    {
        var (one, other) = (Join("one"), Join("two"));
        _server.Command("befriend one two");
        foreach (char step in steps)
        {
            if (step == 'I') Assert.Equal(InviteResult.Success, one.Line.Request(new InviteFriendQ(other.Id)).Result);
            else if (step == 'C') one.Line.Send(new CancelInviteQ());
            else if (step == 'P') one.Line.Send(new ChangeIdleQ(false));
            else other.Line.Send(new ReplyInviteQ(step == 'A'));
            one.Read(MatchType.Friend, 0);
            other.Read(MatchType.Friend, 0);
        }
        Pass(3);
        one.Read(MatchType.Friend, 0);
        other.Read(MatchType.Friend, 0);
        Assert.Equal((fights, fights), (one.Player is not null, other.Player is not null));
        if (!steps.Contains('A') || fights) return;
        Assert.IsType<NoticeCancelInviteP>(other.Seen.Last(message => message is NoticeCancelInviteP or NoticeInviteP));
        // The inviter, too, is waiting for the battle once the acceptance is there.
        if (steps == "IAC") Assert.IsType<NoticeCancelInviteP>(one.Seen[^1]);
    }
}
