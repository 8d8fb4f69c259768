using Kelvarin.Game;

namespace Kelvarin.Tests;

public sealed class TownTests
{
    [Fact]
    public void A_line_reaches_the_other_phone()
    {
        using var town = new Town();
        HeadlessClient ann = town.Phone("ann1"), bob = town.Phone("bob1");
        town.Command("befriend ann1 bob1");
        long annId = ann.Do(() => Player.Current.PlayerId), bobId = bob.Do(() => Player.Current.PlayerId);
        Assert.NotEqual(annId, bobId);
        ann.Do(() => Player.Current.Chat.SendChatInfoAsync(bobId, "在吗"));
        town.Until(() => bob.Do(() => Player.Current.Chat.GetFriendChatInfosCount(annId)) == 1);
        Assert.Equal("在吗", bob.Do(() => Player.Current.Chat.GetFriendChatInfoByIndex(annId, 0)!.Content));
    }
}
