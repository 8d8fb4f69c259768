/*
 * Buys one diary with duel coins and plays through its missions in a scene of its own. DoNext
 * opens the scene at the first mission that isn't done, lets the reader meet one character after
 * another until the diary is complete or it is bedtime, and then returns to the home page. The
 * reader calls PlayGame when a meeting leads to a game, and each game has to end back in the diary
 * scene before reading goes on.
 */
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg.Journal;
using Script.UI.BabelTowers;
using Script.UI.Diary;
using Manager = Kelvarin.Game.Pinball.Manager;

namespace Kelvarin.Desktop.Tests;

/// <summary>Buys the diary of the story and reads it, with its games of pinball and its tower.</summary>
sealed class ReadDiary(Journey journey) : DayWork(journey)
{
    const int DiaryId = DiaryPersistent.DiaryId, MainMissions = 4;

    readonly DiaryReader _reader = new(journey.Phone.World, journey.Phone.Frame);

    protected override int TimesPerDay => 1;

    static DiaryCfg Diary => Table<DiaryCfgs>()[DiaryId]!;
    static DiaryPersistent Save => DiaryPersistent.Instance;

    protected override bool DoNext()
    {
        if (Save.IsCompleted() || !Buy()) return false;
        // Missions are numbered from 1, so with two of them done the scene opens at the third.
        // That is how an unfinished diary goes on the next day.
        int read = Enumerable.Range(1, MainMissions).Count(mission => Save.GetTaskStatus(mission) == MissionStatus.Done);
        DiaryScene.Open(Diary, Diary.GetChapter(DiaryPersistent.ChapterId), read + 1);
        AwaitDiary();
        for (string last = ""; !Save.IsCompleted() && Journey.HasTime;) _reader.Meet(last = ChooseWhomToMeet(last), PlayGame);
        LoadScene.Load(LoadScene.MainScene, silent: true);
        Journey.AwaitHome();
        return true;
    }

    bool Buy()
    {
        // A diary that is already owned costs nothing more, so later evenings pass straight
        // through.
        if (Wait(() => Player.Journal.GetDiary(DiaryId)) is not null) return true;
        int coins = Wait(Player.Card.GetDuelCoin);
        if (Player.AppSets.SystemLevel < Diary.SystemLevel || coins < Diary.Gold) return false;
        Player.Card.CheckDeductDuelCoin(Diary.Gold);
        Player.Journal.BuyDiary(DiaryId);
        Spend(30);
        return true;
    }

    /// <summary>Anybody in this area but the last one, unless there is nobody else.</summary>
    string ChooseWhomToMeet(string last)
    {
        var here = DiaryReader.Neighbours.ConvertAll(npc => npc.Name);
        // Avoids talking to the same character twice in a row. A lone one stays in the list, since
        // the dice need at least one to choose from.
        if (here.Count > 1) here.Remove(last);
        return here[Journey.Dice.Next(here.Count)];
    }

    void PlayGame()
    {
        // A handler for the end of a pinball game tells which game is opening. Without one, it is
        // taken for the tower.
        if (Manager.OnGameEnd is not null) MiniGames.PlayPinball(Journey.Phone, Journey.Dice.Next());
        else MiniGames.ClimbTower(Journey.Phone, Journey.Dice.Next());
        AwaitDiary();
        // It stays until the next climb, and the reader would take it for one.
        BabelTower.OnGameEnd = null;
    }

    void AwaitDiary()
    {
        // The diary's player must exist and both games must be gone, or else the reader would act
        // in a scene that is still changing.
        Journey.Phone.Until(() => DiaryScene.Instance?.Player is not null && Manager.Instance is null && BabelTower.Instance is null);
        Journey.Phone.Settle();
    }
}
