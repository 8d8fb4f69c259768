using Kelvarin.Game;
using Kelvarin.Tests;

namespace Kelvarin.Desktop.Tests;

public sealed class TwoPhonesTests
{
    [Fact]
    public void A_line_reaches_the_other_phone()
    {
        using var town = new TestServer();
        using var ann = new Phone(town: town, name: "ann");
        long annId = Player.Current.PlayerId;
        using var bob = new Phone(town: town, name: "bob");
        long bobId = Player.Current.PlayerId;
        town.Command("befriend visitorann visitorbob");
        ann.World.Enter();
        Player.Current.Chat.SendChatInfoAsync(bobId, "在吗");
        ann.Frame();
        bob.Until(() => Player.Current.Chat.GetFriendChatInfosCount(annId) == 1);
    }
}
