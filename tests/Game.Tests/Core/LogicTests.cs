using Kelvarin.Data;
using Kelvarin.Engine;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

public sealed class LogicTests : CoreWorld
{
    readonly string _folder = Directory.CreateTempSubdirectory("kelvarin").FullName;

    public LogicTests() => GameFolder.Root = _folder;

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public async Task The_root_brings_the_services_up_runs_them_and_saves_at_the_end()
    {
        Logic.Initialize();
        Logic.Initialize();
        Assert.Single(World.Scenes.Persistent.Roots, o => o.Name == "Logic");
        const UnixFileMode ownersOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
        if (!OperatingSystem.IsWindows()) Assert.Equal(ownersOnly, File.GetUnixFileMode(Path.Combine(_folder, "PlayerDatabase")));

        int ticks = 0;
        TimerManager.AddTimer(0.1f, () => ticks++);
        Time.Advance(0.2);
        World.NextFrame();
        Assert.Equal(1, ticks);

        AssetManager.EnterScene(LoadScene.Map);
        var before = await Logic.Location.GetLngLat();
        World.Input.Feed(InputEvent.KeyDown(Key.Up, default, false));
        Frame();
        Logic.Location.Device.Walk(Logic.Location, seconds: 1);
        var after = await Logic.Location.GetLngLat();
        Assert.True(after.y > before.y && after.x == before.x);

        Data.Log.Error("<b>小心</b> & more");
        World.Dispose();
        World.Dispose();
        string log = File.ReadAllText(Directory.GetFiles(Path.Combine(_folder, "log")).Single());
        Assert.Contains("<font color=\"Crimson\">&lt;b&gt;", log);
        Assert.Equal(after.y, (float)MachineSettings.Load(_folder).Latitude);
    }

    [Fact]
    public void A_second_game_with_the_same_data_says_so_and_ends()
    {
        using (new KeyValueStore(Path.Combine(_folder, "PlayerDatabase")))
        {
            Assert.Equal((false, false), (Logic.Initialize(), Logic.Initialize()));
            Frame();
            var message = World.Scenes.Find("message")!;
            Assert.Contains("游戏已经在运行了", message.GetInChildren<Label>()!.Text);
            message.GetInChildren<Button>()!.Clicked.Invoke();
            Assert.True(World.WantsToQuit);
            World.Dispose();
        }
        Assert.False(File.Exists(Path.Combine(_folder, "settings.json")));
    }

    [Theory]
    [InlineData("{ \"Latitude\": 12,, }")]
    [InlineData("{ \"Latitude\": 12, \"Services\": null }")]
    [InlineData("{ \"Latitude\": 12, \"LocationEnabled\": no, \"WeatherToken\": \"secret\" }")]
    public void Broken_settings_are_set_aside(string written)
    {
        File.WriteAllText(Path.Combine(_folder, "settings.json"), written);
        Assert.NotEqual(12, MachineSettings.Load(_folder).Latitude);
        Assert.True(File.Exists(Path.Combine(_folder, "settings.broken.json")));
        Assert.DoesNotContain("secret", Assert.Single(Log).Message);
    }

    [Fact]
    public void Quitting_keeps_what_was_edited_in_the_settings_meanwhile()
    {
        Assert.True(Logic.Initialize());
        const string edited = "{ // at home\n \"Latitude\": 12 }";
        File.WriteAllText(Path.Combine(_folder, "settings.json"), edited);
        World.Dispose();
        Assert.Equal(edited, File.ReadAllText(Path.Combine(_folder, "settings.json")));
    }

    [Fact]
    public void The_game_runs_without_its_log_and_without_its_settings()
    {
        File.WriteAllText(Path.Combine(_folder, "log"), "");
        string settings = Path.Combine(_folder, "settings.json");
        using (var held = new FileStream(settings, FileMode.Create, FileAccess.Write, FileShare.None))
        {
            held.Write("\uFEFF{ \"Latitude\": 12 }"u8);
            Assert.True(Logic.Initialize());
        }
        Frame();
        Assert.True(Logic.Location.IsRunning);
        World.Dispose();
        Assert.Equal([LogType.Warning, LogType.Warning], Log.Select(e => e.Type));
        Assert.Equal(12, MachineSettings.Load(_folder).Latitude);
    }
}
