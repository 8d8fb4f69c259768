using Kelvarin.Desktop.Drive;
using Kelvarin.Engine;
using Script.UI.BabelTowers;
using Script.UI.Diary;
using Manager = Kelvarin.Game.Pinball.Manager;

namespace Kelvarin.Desktop.Tests;

/// <summary>Reads the diary by walking to its characters and talking with them.</summary>
/// <param name="playFrame">Plays a frame of so many seconds.</param>
sealed class DiaryReader(World world, Action<double> playFrame)
{
    const double LongestTalk = 120, FrameSeconds = 1 / 30.0;

    /// <summary>The areas lie further apart than this.</summary>
    const float AreaWidth = 40;

    readonly DiaryRobot _robot = new(world);

    static DiaryScene Scene => DiaryScene.Current;
    public static bool IsOver => Scene.DiaryUIController.DiaryOver.Object.IsActive;

    /// <summary>The characters in the player's area.</summary>
    public static List<Npc> Neighbours =>
        [.. Scene.Npcs.Where(npc => Math.Abs(npc.Transform.Position.X - Scene.Player.Position.X) < AreaWidth)];

    /// <summary>Walks to a character and talks until the player is free again.</summary>
    /// <param name="playGame">Plays the game that the talk has opened, and returns when the diary is back.</param>
    public void Meet(string name, Action playGame)
    {
        double end = world.Clock.SceneTime + LongestTalk;
        // Somebody else may speak first: a game that was quit makes its character call out.
        while (!Scene.Player.IsInDialogue && Scene.GetActor(name) is Npc npc && !_robot.Approach(npc)) Step(end, $"{name} is out of reach");
        for (end = world.Clock.SceneTime + LongestTalk; !IsOver && DiaryRobot.Partner is not null; Step(end, $"{name} never stops"))
        {
            _robot.Talk();
            if (Manager.OnGameEnd is null && BabelTower.OnGameEnd is null) continue;
            _robot.ReleaseKeys();
            playGame();
            end = world.Clock.SceneTime + LongestTalk;
        }
        _robot.ReleaseKeys();
        playFrame(FrameSeconds);
        if (!IsOver) Assert.False(Scene.Player.IsInDialogue, $"{name} holds the player");
    }

    void Step(double end, string failure)
    {
        playFrame(FrameSeconds);
        if (world.Clock.SceneTime > end) Assert.Fail($"{failure}, at {Scene.Player.Position}");
    }
}
