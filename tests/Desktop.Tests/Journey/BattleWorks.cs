/*
 * Holds the parts of an evening that are fights: monsters on the map, card lessons, duels and
 * pinball. DayWork calls DoNext up to TimesPerDay times a day, and a piece that returns false
 * isn't counted. A piece checks what it needs, pays if it has a price, passes the time a person
 * would take and reports to the server through the player's models. Map fights and pinball run on
 * the phone in their own scenes, while a duel is computed at once and its time added.
 */
using Kelvarin.Battles;
using Kelvarin.Desktop.Drive;
using Kelvarin.Game;
using Kelvarin.Game.Fight;
using Kelvarin.Game.Pinball;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Card;
using NetMsg.Map;
using Script.AOT.Jsons;

namespace Kelvarin.Desktop.Tests;

/// <summary>Searches the map, and fights what the dragon can beat, in the real fight.</summary>
sealed class FightOnMap(Journey journey) : DayWork(journey)
{
    static Map Map => Player.Map;
    static int AppLevel => Player.AppSets.GetAppLevelByCfgId((int)AppType.Map);

    /// <summary>A beginner gets better with every evening.</summary>
    float Skill => Math.Min(0.8f, 0.1f * Journey.Day);

    protected override int TimesPerDay => 4;

    protected override bool DoNext()
    {
        var cfg = Table<MapCfg>();
        // Map.Info is read below without a check, so the map must be in step with the server
        // first.
        Wait(Map.CheckSynchronized);
        if (!PayStamina(cfg.SearchPrice)) return false;
        var place = new LngLat(Map.Info!.Longitude, Map.Info.Latitude);
        Map.SearchReq(MapSearch.Around(place, cfg.GetSearchInfo(AppLevel), Table<MonsterCfgs>(), Journey.Phone.World.Random));
        Spend(15);
        // Works on a copy, so the loop holds even if a fight or a walk changes the targets.
        foreach (var monster in Map.Info.Targets.ToList())
        {
            double distance = MapDistance.Between(place, new(monster.Longitude, monster.Latitude));
            // Reach comes last because it costs gold and time. Fighter is asked for anew for each
            // monster, since a fight changes the dragon's health.
            if (CanBeat(Table<MonsterCfgs>()[monster.Id]!, Fighter) && Reach(monster, distance)) Fight(monster.Id);
        }
        LoadScene.Load(LoadScene.MainScene, silent: true);
        Journey.AwaitHome();
        ClaimQuest();
        return true;
    }

    /// <summary>
    /// A dragon with 30 of 90 health stays out, one with 31 may fight. Monsters up to level 4 are
    /// open to any level; one of level 5 needs a dragon of level 8.
    /// </summary>
    static bool CanBeat(MonsterCfg monster, Dragon fighter) =>
        fighter.NowHp > fighter.HpMax / 3 && (monster.Level <= 4 || fighter.Level >= monster.Level + 3);

    /// <summary>
    /// Within range it costs nothing. Farther off the walk is paid in gold, and its seconds pass
    /// before the fight; false if the gold doesn't suffice.
    /// </summary>
    bool Reach(TargetInfo monster, double distance)
    {
        var cfg = Table<MapCfg>();
        if (distance <= cfg.FightRange) return true;
        var (price, seconds) = (cfg.GetRoamPrice((int)distance), cfg.GetRoamTime((int)distance));
        if (!Player.CheckDeductGold(price)) return false;
        Map.ConfirmRoam(monster.Id, Gate.ServerTime + seconds, (int)distance);
        Spend(seconds);
        return true;
    }

    void Fight(int monster)
    {
        // The loader of the last fight may still be there, so the wait is for another one that is
        // ready to begin.
        var former = Loader.Instance;
        var phone = Journey.Phone;
        Map.BeginFight(monster);
        phone.Until(() => Loader.Instance is { Manager.State: FightState.Wait } fight && fight != former);
        // Skill is 0.3 on day 3 and stays at 0.8 from day 8.
        var robot = new FightRobot(phone.World, Journey.Dice.Next(), Skill);
        while (Loader.Fight.State != FightState.End)
        {
            robot.Update();
            phone.Frame(1 / 30.0);
        }
        robot.LetGo();
        Spend(10);
        // Any end that leaves the monster with health counts as lost.
        Journey.Count(Loader.Fight.MonsterFightActor.Hp == 0 ? "fights won" : "fights lost");
    }

    void ClaimQuest()
    {
        if (Wait(Map.GetQuestAsync).GetState() == DailyQuestState.Completed) Map.GetQuestReward();
    }
}

/// <summary>Wins the lessons, which give the first deck.</summary>
sealed class LearnDuels(Journey journey) : DayWork(journey)
{
    protected override int TimesPerDay => 3;

    protected override bool DoNext()
    {
        if (Player.AppSets.GetAppByCfgId((int)AppType.Duel) is null) return false;
        var lesson = Wait(Player.Card.GetTutoAsync);
        if (lesson == TutorialProgress.End) return false;
        Spend(240);
        Wait(Player.Card.GetCardsAsync);
        // The base lesson gives no card, sent as 0. For the others the lesson's number is the
        // index of its quest, whose first reward card is taken.
        int reward = lesson == TutorialProgress.Base ? 0 : Table<DuelCfg>().Quests[(int)lesson].RewardCards[0];
        Wait(() => Player.Card.UpgradeCardTutoAsync(reward));
        return true;
    }
}

/// <summary>Normal matches against the computer. The cards play without a board, in the hands of another computer.</summary>
sealed class PlayDuels(Journey journey) : DayWork(journey)
{
    const double MatchSeconds = 270;

    protected override int TimesPerDay => 3;

    protected override bool DoNext()
    {
        if (Player.AppSets.GetAppByCfgId((int)AppType.Duel) is null) return false;
        // Duels wait until LearnDuels has brought the lessons to their end.
        if (Wait(Player.Card.GetTutoAsync) != TutorialProgress.End) return false;
        List<int> deck = [.. Wait(() => Player.Card.GetCardGroupInfo(0))];
        Wait(Player.Equip.GetEquip);
        if (!PayStamina(Table<DuelCfg>().PowerCost)) return false;

        Player.Card.SignMatch(0, useStamina: true);
        // The computer steps in only after this time, and the server must then agree to end the
        // search for a player.
        Spend(Table<DuelCfg>().StartAITime);
        Assert.True(Wait(() => Player.Card.CancelMatch(byAi: true)));
        var opponents = Table<CardAIInitCfgs>();
        // Entry 0 is left out: of 5 entries, 1 to 4 can be drawn. Single throws unless exactly one
        // fighter of the entry isn't a real player.
        var opponent = opponents[1 + Journey.Dice.Next(opponents.Length - 1)]!.Fighters.Single(fighter => !fighter.RealPlayer);
        var result = Play(deck, opponent.Decks, Journey.Dice.Next());
        Spend(MatchSeconds);

        var rewards = Table<CardBattleCfg>();
        Player.Card.ModifyDuelCoin(rewards.GetSystemLvlReward(Player.Card.AppLevel)[(int)result]);
        Player.Equip.ModifyMaterial(rewards.GetMaterialReward(result), noticeSvr: true);
        Gate.Send(new BattleEndQ(result));
        Journey.Count(result == BattleResult.Win ? "duels won" : "duels lost");
        return true;
    }

    static BattleResult Play(List<int> own, List<int> other, int seed)
    {
        // An even seed lets the player begin, and the deck that begins is passed first.
        bool begins = seed % 2 == 0;
        var duel = begins ? Duel.Between(own, other, seed) : Duel.Between(other, own, seed);
        duel.Play();
        // Reads as (Loser == First) == begins. With seed 3 the other side begins; if the first
        // side loses, true == false gives false, a win.
        return duel.Loser == 0 ? BattleResult.Tie : duel.Loser == Duel.First == begins ? BattleResult.Lost : BattleResult.Win;
    }
}

/// <summary>Real rounds of pinball against the first boss.</summary>
sealed class PlayPinball(Journey journey) : DayWork(journey)
{
    const int FirstBoss = 1;

    protected override int TimesPerDay => 2;

    protected override bool DoNext()
    {
        if (Player.AppSets.GetAppByCfgId((int)AppType.Music) is null) return false;
        if (!PayStamina(Table<MusicCfgs>().PinballPowerCost)) return false;
        Player.Music.StartPinball();
        // Set before the scene is loaded, so that the boss is known when it starts.
        Manager.BossId = FirstBoss;
        LoadScene.Load(LoadScene.Pinball, silent: true);
        bool isWon = MiniGames.PlayPinball(Journey.Phone, Journey.Dice.Next());
        Journey.AwaitHome();
        Journey.Count(isWon ? "pinball won" : "pinball lost");
        return true;
    }
}
