namespace Kelvarin.Game.Tests;

public sealed class SavingTests : AssetWorld
{
    [Fact]
    public void Loaded_settings_are_saved_once_a_second_until_cleared()
    {
        var settings = PlayerPersistent.Load();
        settings.MusicId = 5;
        Frame(0.9);
        Assert.Null(Database.GetPersistent());
        Frame(0.2);
        Assert.Equal(5, Database.GetPersistent()!.MusicId);
        settings.MusicId = 6;
        settings.Clear();
        settings.MusicId = 7;
        Frame(2);
        Assert.Equal(6, Database.GetPersistent()!.MusicId);
    }

    [Fact]
    public void The_player_is_told_once_that_nothing_can_be_saved()
    {
        var settings = PlayerPersistent.Load();
        Database.Instance.Dispose();
        settings.MusicId = 3;
        for (int i = 0; i < 3; i++) Frame(1.1);
        // Neither does it keep anybody from going on.
        settings.BaiWalk = true;
        Database.UpdateGameUtils(GameUtils.LastLogin, 5);
        settings.Clear();
        Frame();
        Assert.Single(World.Scenes.Persistent.Roots, o => o.Name == "message");
    }
}
