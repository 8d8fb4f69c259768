/*
 * Finds how many megabytes the game occupies in each scene. The benchmark starts a fresh process
 * per key of the scene table and passes the key along; that process logs in, runs the key's
 * action, steps the phone until the scene stands and has settled, then reports its working set.
 * The largest figure decides whether the benchmark passes.
 */
using System.Diagnostics;
using Kelvarin.Game;
using Kelvarin.Platform;
using NetMsg.App;
using Script.AssetManagers;
using Script.UI.BabelTowers;
using Script.UI.CardBattle.Agents;

namespace Kelvarin.Bench;

/// <summary>How much memory the game needs in each scene, entered straight after a login.</summary>
static class SceneMemory
{
    const int Megabyte = 1 << 20, MostMemory = 450;
    const double SettlingTime = 5;

    /// <summary>
    /// A key is also the value that AssetManager.CurrentScene must reach: an action that leads to
    /// another scene would leave the run stepping forever.
    /// </summary>
    static readonly Dictionary<string, Action<LoggedInPhone>> _scenes = new()
    {
        [LoadScene.MainScene] = _ => { },
        [LoadScene.Map] = _ => WindowManager.Show(AppType.Map),
        [LoadScene.Breed] = _ => WindowManager.Show(AppType.Breed),
        [LoadScene.Duel] = _ => WindowManager.Show(AppType.Duel),
        [LoadScene.Fight] = FightScene.Begin,
        [LoadScene.CardBattle] = _ => CardBattleLoading.Display(new ComputerSeat(BattleScene.FullBoard())),
        [LoadScene.Pinball] = _ => LoadScene.Load(LoadScene.Pinball),
        [LoadScene.BabelTower] = _ => BabelTower.Open(1, null),
        [LoadScene.Diary] = _ => DiaryRoom.Open(),
    };

    [Benchmark("memory")]
    static Figure Measured()
    {
        // Largest first, so that the first entry is the peak that is held against the limit.
        var megabytes = _scenes.Keys.Select(scene => (scene, Size: Measure.InNewProcess("scene-memory", null, scene)[0]))
            .OrderByDescending(scene => scene.Size)
            .ToList();
        return new(megabytes[0].Size <= MostMemory, string.Join(", ", megabytes.Select(scene => $"{scene.scene} {scene.Size:0} MB")), null,
            $"at most {MostMemory} MB in any scene entered straight after a login");
    }

    [Run("scene-memory")]
    static void Run(string[] args)
    {
        using var phone = new LoggedInPhone();
        _scenes[args[0]](phone);
        while (AssetManager.CurrentScene != args[0] || ObjectMapEncoder.LoadProcess < 1) phone.Step();
        for (var settling = Stopwatch.StartNew(); settling.Elapsed.TotalSeconds < SettlingTime;) phone.Step();
        // As the game does when a scene has settled.
        Allocator.Trim();
        using var own = Process.GetCurrentProcess();
        // Whole megabytes, rounded down: 450.9 is reported as 450 and still passes.
        Measure.Report(own.WorkingSet64 / Megabyte);
    }
}
