using Kelvarin.Game;

namespace Kelvarin.Tests;

public sealed class PhoneNetworkTests
{
    [Fact]
    public void A_line_reaches_the_other_phone()
    {
        using var network = new PhoneNetwork();
        HeadlessClient ann = network.Phone("ann1"), bob = network.Phone("bob1");
        network.Command("befriend ann1 bob1");
        long annId = ann.Do(() => Player.Current.PlayerId), bobId = bob.Do(() => Player.Current.PlayerId);
        Assert.NotEqual(annId, bobId);
        ann.Do(() => Player.Current.Chat.SendChatInfoAsync(bobId, "在吗"));
        network.Until(() => bob.Do(() => Player.Current.Chat.GetFriendChatInfosCount(annId)) == 1);
        Assert.Equal("在吗", bob.Do(() => Player.Current.Chat.GetFriendChatInfoByIndex(annId, 0)!.Content));
    }
}
