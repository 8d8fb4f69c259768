namespace Kelvarin.Game.Tests;

public sealed class SavingTests : AssetWorld
{
    [Fact]
    public void The_player_is_told_once_that_nothing_can_be_saved()
    {
        var settings = PlayerPersistent.Load();
        Database.Instance.Dispose();
        settings.MusicId = 3;
        int Messages() => World.Scenes.Lasting.Roots.Count(o => o.Name == "message");
        Until(() => Messages() == 1);
        var later = DateTime.Now.AddSeconds(1.2);
        Until(() => DateTime.Now > later);
        Assert.Equal(1, Messages());
        Assert.ThrowsAny<Exception>(settings.Clear);
    }
}
