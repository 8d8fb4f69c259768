using NetMsg.App;

namespace Kelvarin.Game.Tests;

public sealed class NotifierTests : CoreWorld
{
    readonly List<string> _heard = [];

    sealed class Ear(string name, NotifierEventType kinds, List<string> heard) : INotifierEventListener
    {
        public bool Fails;
        public INotifierEventListener[] Removes = [];
        public NotifierEventType AttentionEvents => kinds;

        public void DispatchEvent(NotifierEvent e)
        {
            heard.Add($"{name} {e.Type}");
            foreach (var listener in Removes) Notifier.UnRegister(listener);
            if (Fails) throw new InvalidOperationException("no");
        }
    }

    [Fact]
    public void One_event_a_frame_reaches_its_listeners_the_latest_first()
    {
        var gold = new Ear("gold", NotifierEventType.UpdateGold, _heard);
        var gone = new Ear("gone", NotifierEventType.UpdateGold, _heard);
        var once = new Ear("once", NotifierEventType.UpdateGold, _heard) { Fails = true };
        once.Removes = [gone, once];
        Notifier.Register(gone);
        Notifier.Register(gold);
        Notifier.Register(gold);
        Notifier.Register(new Ear("both", NotifierEventType.UpdateGold | NotifierEventType.Lost, _heard) { Fails = true });
        Notifier.Register(once);
        Notifier.Dispatch(NotifierEventType.UpdateGold);
        Notifier.Dispatch(NotifierEventType.Lost);
        Notifier.Dispatch(NotifierEventType.UpdateGold);
        Frame();
        Assert.Equal(["once UpdateGold", "both UpdateGold", "gold UpdateGold"], _heard);
        Assert.Equal(2, Log.Count);
        Frame();
        Frame();
        Assert.Equal(["both Lost", "both UpdateGold", "gold UpdateGold"], _heard[3..]);

        Notifier.Dispatch(NotifierEventType.UpdateGold);
        Notifier.Clear();
        Frame();
        Assert.Equal(6, _heard.Count);
    }

    [Fact]
    public void An_apps_dot_stays_until_its_last_reason_is_gone()
    {
        var told = new List<(AppType, bool)>();
        void Tell(AppType app, bool has) => told.Add((app, has));
        Notifier.NoticeChanged += Tell;
        Notifier.SetNotice(AppType.Chat, 1);
        Notifier.SetNotice(AppType.Chat, 2);
        Notifier.ClrNotice(AppType.Chat, 1);
        Assert.True(Notifier.CheckNotice((int)AppType.Chat));
        Notifier.SetNotice(false, AppType.Chat, 2);
        Notifier.NoticeChanged -= Tell;
        Assert.False(Notifier.CheckNotice((int)AppType.Chat));
        Assert.Equal([(AppType.Chat, true), (AppType.Chat, true), (AppType.Chat, false)], told);
    }
}
