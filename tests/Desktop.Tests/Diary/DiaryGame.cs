using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using Script.UI.BabelTowers;
using Script.UI.Diary;
using Script.UI.DiaryStandalone;
using Manager = Kelvarin.Game.Pinball.Manager;

namespace Kelvarin.Desktop.Tests;

/// <summary>The diary, played without a window. Its games are ended as soon as they are open.</summary>
public sealed class DiaryGame : OfflineGame
{
    readonly DiaryReader _reader;

    public DiaryGame()
    {
        DiaryPersistent.Load();
        _reader = new(World, Frame);
    }

    static DiaryPersistent Save => DiaryPersistent.Instance;
    public static DiaryScene Scene => DiaryScene.Current;
    public static bool IsOver => DiaryReader.IsOver;

    public void Restart(int seed)
    {
        World.Enter();
        Seed = seed;
        Save.ReStart();
    }

    static DiaryCfg Diary => Helper.getCfg<DiaryCfgs>(null)[DiaryPersistent.DiaryId]!;
    static ChapterCfg Chapter => Diary.GetChapter(DiaryPersistent.ChapterId);
    public static TransportPoint[] Places => Chapter.Transports;

    /// <summary>Enters the chapter at any of its places, as the duel app allows.</summary>
    public void Open(int point)
    {
        World.Enter();
        var former = DiaryScene.Instance;
        DiaryScene.Open(Diary, Chapter, point);
        WaitForScene(former);
    }

    /// <summary>Opens the scene without a chapter, and presses the button that leads back to the launcher.</summary>
    public void OpenNothingAndReturn()
    {
        World.Enter();
        var former = DiaryScene.Instance;
        DiaryScene.OpenInfo = null;
        LoadScene.Load(LoadScene.Diary);
        WaitUntil(() => DiaryScene.Instance is { } scene && scene != former, "the diary doesn't open");
        Run(1);
        var signs = World.Scenes.Active.Roots.Select(root => root.GetInChildren<NoSignal>(onlyActive: true)).OfType<NoSignal>();
        FindDeepChild.Search(Assert.Single(signs).Transform, "_backBtn")!.Get<Button>()!.Clicked.Invoke();
        WaitUntil(() => DiaryLaunch.Instance is not null, "the launcher doesn't open");
        Run(1);
    }

    void WaitForScene(DiaryScene? former)
    {
        WaitUntil(() => DiaryScene.Instance != former && DiaryScene.Instance?.Player is not null, "the diary doesn't open");
        Run(1);
    }

    /// <inheritdoc cref="DiaryReader.Meet"/>
    /// <param name="play">What becomes of each game: won, lost, or null for a player who quits in there.</param>
    public void Meet(string name, Func<bool?> play) => _reader.Meet(name, () => Finish(play()));

    void Finish(bool? isWin)
    {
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
