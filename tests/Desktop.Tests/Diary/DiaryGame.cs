using Kelvarin.Desktop.Drive;
using Kelvarin.Game;
using Kelvarin.Rules;
using Script.UI.BabelTowers;
using Script.UI.Diary;
using Manager = Kelvarin.Game.Pinball.Manager;

namespace Kelvarin.Desktop.Tests;

/// <summary>The diary, played without a window. Its games are ended as soon as they are open.</summary>
public sealed class DiaryGame : OfflineGame
{
    const double LongestTalk = 120, FrameSeconds = 1 / 30.0;

    public DiaryGame()
    {
        DiaryPersistent.Load();
        Robot = new(World);
    }

    public DiaryRobot Robot { get; }

    static DiaryPersistent Save => DiaryPersistent.Instance;
    public static DiaryScene Scene => DiaryScene.Current;
    public static bool IsOver => Scene.DiaryUIController.DiaryOver.Object.IsActive;

    public void Restart(int seed)
    {
        Seed = seed;
        Save.ReStart();
    }

    /// <summary>Enters the chapter at any of its places, as the duel app allows.</summary>
    public void Open(int point)
    {
        var former = DiaryScene.Instance;
        var diary = Helper.getCfg<DiaryCfgs>(null)[DiaryPersistent.DiaryId]!;
        DiaryScene.Open(diary, diary.GetChapter(DiaryPersistent.ChapterId), point);
        WaitForScene(former);
    }

    void WaitForScene(DiaryScene? former)
    {
        WaitUntil(() => DiaryScene.Instance != former && DiaryScene.Instance?.Player is not null, "the diary doesn't open");
        Run(1);
    }

    /// <summary>Walks to a character and talks until the player is free again.</summary>
    /// <param name="play">What becomes of each game: won, lost, or null for a player who quits in there.</param>
    public void Meet(string name, Func<bool?> play)
    {
        double end = World.Clock.SceneTime + LongestTalk;
        // Somebody else may speak first: a game that was quit makes its character call out.
        while (!Scene.Player.IsInDialogue && Scene.GetActor(name) is Npc npc && !Robot.Approach(npc)) Step(end, $"{name} is out of reach");
        for (end = World.Clock.SceneTime + LongestTalk; !IsOver && DiaryRobot.Partner is not null; Step(end, $"{name} never stops"))
        {
            Robot.Talk();
            if (Manager.OnGameEnd is null && BabelTower.OnGameEnd is null) continue;
            Finish(play());
            end = World.Clock.SceneTime + LongestTalk;
        }
        Robot.ReleaseKeys();
        Frame();
        if (!IsOver) Assert.False(Scene.Player.IsInDialogue, $"Seed {Seed}: {name} holds the player");
    }

    void Step(double end, string failure)
    {
        Frame(FrameSeconds);
        if (World.Clock.SceneTime > end) Assert.Fail($"Seed {Seed}: {failure}, at {Scene.Player.Position}");
    }

    void Finish(bool? isWin)
    {
        Robot.ReleaseKeys();
        WaitUntil(() => Manager.Instance is not null || BabelTower.Instance?.Player is not null, "the game doesn't open");
        var onEnd = Manager.OnGameEnd ?? BabelTower.OnGameEnd!;
        (Manager.OnGameEnd, BabelTower.OnGameEnd) = (null, null);
        if (isWin is { } result)
        {
            onEnd(result);
            WaitForScene(null);
        }
        else Open(1);
    }
}
