using System.Runtime.CompilerServices;
using Kelvarin.Game;
using Kelvarin.Tests;

namespace Kelvarin.Desktop.Tests;

public sealed class TwoPhonesTests
{
    [Fact]
    public void A_line_reaches_the_other_phone_and_closed_phones_leave_memory()
    {
        var worlds = Chat();
        for (int i = 0; worlds.Any(world => world.IsAlive) && i < 100; i++, Thread.Sleep(100))
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        Assert.DoesNotContain(worlds, world => world.IsAlive);
    }

    /// <summary>A method of its own, because a debug build keeps a method's variables until it ends.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference[] Chat()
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
        return [new(ann.World), new(bob.World)];
    }
}
