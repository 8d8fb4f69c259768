using Kelvarin.Game;
using Kelvarin.Tests;
using NetMsg.Journal;

namespace Kelvarin.Desktop.Tests;

public sealed class DiaryWalkTests(DiaryGame game) : IClassFixture<DiaryGame>
{
    const int MostMeetings = 300;

    /// <summary>
    /// People are met in random order, from any place on, and games are won, lost or quit. The walker isn't clever: whoever is nearby is
    /// spoken to, so only the characters' own hints lead to the end.
    /// </summary>
    [Fact, Trait("soak", "diary")]
    public void Everybody_can_be_met_at_any_time_and_the_story_always_ends()
    {
        for (int run = 0; run < Soak.Count(2, 40); run++) Walk(unchecked(Soak.Seed + run));
    }

    [Fact]
    public void Whoever_comes_back_after_the_end_is_greeted()
    {
        game.Restart(seed: 1);
        game.Open(4);
        for (int mission = 1; mission <= 3; mission++) DiaryGame.Scene.CompleteMission(mission);
        game.Meet("白老师", () => true);
        Assert.True(DiaryPersistent.Instance.IsCompleted() && DiaryGame.IsOver);
        game.Open(4);
        game.Meet("白老师", () => true);
        Assert.False(DiaryGame.IsOver);
    }

    [Fact]
    public void A_diary_without_a_chapter_leads_back_to_the_launcher() => game.OpenNothingAndReturn();

    void Walk(int seed)
    {
        var random = new Random(seed);
        game.Restart(seed);
        game.Open(random.Next(1, 5));
        int meetings = 0;
        for (; !DiaryPersistent.Instance.IsCompleted(); meetings++)
        {
            if (meetings > MostMeetings)
                Assert.Fail($"Seed {seed}: the story doesn't end. Missions: {string.Join(", ", Enumerable.Range(1, 7).Select(Status))}");
            if (random.Next(12) == 0) game.Open(random.Next(1, 5));
            var here = DiaryReader.Neighbours;
            game.Meet(here[random.Next(here.Count)].Name, () => random.Next(4) switch { 0 => null, 1 => false, _ => true });
            // What a game would lead back to.
            var place = DiaryGame.Scene.GetBackRececord().Point;
            Assert.Equal(Array.Find(DiaryGame.Places, row => row.Name == place.Name)!.BGM, place.BGM);
        }
        Assert.All(Enumerable.Range(1, 4), mission => Assert.Equal(MissionStatus.Done, Status(mission)));
        Console.WriteLine($"seed {seed}: {meetings} meetings");

        static MissionStatus Status(int mission) => DiaryPersistent.Instance.GetTaskStatus(mission);
    }
}
