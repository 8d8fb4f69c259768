using Kelvarin.Rules;
using NetMsg.Journal;

namespace Kelvarin.Game.Tests;

public sealed class DiaryTests : AssetWorld
{
    static readonly DiaryTaskCfg Main = new() { Type = DiaryTaskCfg.TaskType.Main }, Branch = new() { Type = DiaryTaskCfg.TaskType.Branch };

    readonly DiaryActorCfgs _actors = new()
    {
        _npcs = [new() { Id = 1, Dialogue = "lu" }, new() { Id = 2, Dialogue = "ruo" }, new() { Id = 3, Dialogue = "guest" }],
    };
    readonly DiaryCfg _diary = new() { Id = 1, _chapters = [new() { Id = 1, Actors = [new() { NpcId = 1 }, new() { NpcId = 2 }] }] };

    public DiaryTests()
    {
        Store("cfg.diarycfgs", new DiaryCfgs { InitActors = [1] });
        Store("cfg.diaryactorcfgs", _actors);
        DiaryPersistent.Load();
    }

    static DiaryPersistent Save => DiaryPersistent.Instance;

    [Fact]
    public void The_story_is_there_again_after_a_restart_and_can_begin_anew()
    {
        Assert.Null(Database.GetDiaryData());
        Save.ActiveTransport(3);
        Save.Actives([2, 3, 2], _actors, _diary);
        Save.Disappear([1]);
        Save.DiaryCompleted();
        FreshData.Restart();
        DiaryPersistent.Load();

        Assert.True(Save.IsCompleted() && Save.IsTransportOpened(1) && Save.IsTransportOpened(3) && !Save.IsTransportOpened(2));
        Assert.Equal([2], Save.GetActiveNpcs());
        Save.ReStart();
        Assert.False(Save.IsCompleted() || Save.IsTransportOpened(3));
        Assert.Equal("lu", Save.GetNpc(1)?.DialogueTree);
    }

    [Fact]
    public void A_character_that_comes_again_talks_from_the_beginning_also_after_a_restart()
    {
        var ruo = new NpcData(new() { Id = 2, Dialogue = "ruo" }) { DialogueNodeId = 7 };
        Database.UpdateNpcData(ruo);
        Save.Actives([2], _actors, _diary);
        DiaryPersistent.Load();
        Assert.Equal(0, Save.GetNpc(2)!.DialogueNodeId);
    }

    [Fact]
    public void One_mission_of_the_main_line_runs_at_a_time()
    {
        Save.ActivationMission(1, Main);
        Assert.Throws<InvalidOperationException>(() => Save.ActivationMission(2, Main));
        Assert.Equal(MissionStatus.None, Save.GetTaskStatus(2));
        Save.ActivationMission(3, Branch);
        Save.CompleteMission(1);
        Save.ActivationMission(2, Main);
        Save.ActivationMission(1, Main);
        Assert.Equal((MissionStatus.Done, MissionStatus.Running, MissionStatus.Running),
            (Save.GetTaskStatus(1), Save.GetTaskStatus(2), Save.GetTaskStatus(3)));
    }
}
