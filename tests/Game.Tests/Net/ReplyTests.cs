using Auxiliary.Awaiters;
using Auxiliary.Utils;
using Kelvarin.Engine;
using Kelvarin.Game;
using Logics;
using Logics.Auxiliary;
using NetMsg;
using NetMsg.Card;
using NetMsg.CardBattle;
using NetMsg.Dragon;
using NetMsg.Phone;
using NetWorkMsg;

namespace Kelvarin.Tests;

public class ReplyTests
{
    readonly ManualTime _time = new();
    readonly List<string> _log = [];

    ReplyOrder Order => field ??= new();

    /// <summary>Sends a request and tells in the log which reply it got, by its call id.</summary>
    async void Call(string who, bool waits = true)
    {
        var request = new CallPlayerQ(1);
        Order.Sent(request);
        if (waits) _log.Add($"{who} {((CallPlayerP)await Order.Await(request)).CallId}");
    }

    void Reply(int callId) => Order.Take(CallPlayerP.Sid).Resume(new CallPlayerP(callId, CallPlayerR.Success));

    [Fact]
    public void Each_request_gets_its_own_reply_in_sending_order()
    {
        Call("first");
        Call("unheard", waits: false);
        Call("third");
        Reply(1);
        Reply(2);
        Reply(3);
        Reply(4);
        Assert.Equal(["first 1", "third 3"], _log);
    }

    [Fact]
    public void Whoever_asks_again_at_once_waits_for_the_next_reply()
    {
        async void Loop()
        {
            for (int i = 0; i < 3; i++)
            {
                var request = new CallPlayerQ(i);
                Order.Sent(request);
                _log.Add(((CallPlayerP)await Order.Await(request)).CallId.ToString());
            }
        }
        Loop();
        for (int i = 1; i <= 3; i++)
        {
            Reply(i);
            Assert.Equal(i, _log.Count);
        }
        Assert.Equal(["1", "2", "3"], _log);
    }

    [Fact]
    public void A_wait_without_a_request_gets_the_next_message()
    {
        async void Listen(string who) => _log.Add($"{who} {((CallPlayerP)await Order.Await(CallPlayerP.Sid)).CallId}");
        Listen("a");
        Call("caller");
        Listen("b");
        Reply(1);
        Reply(2);
        Assert.Equal(["caller 1", "a 1", "b 1"], _log);
    }

    [Fact]
    public void A_scene_switch_drops_the_waiters_and_keeps_their_places()
    {
        Call("old");
        Order.DropWaiters();
        Call("new");
        Reply(1);
        Assert.Empty(_log);
        Reply(2);
        Assert.Equal(["new 2"], _log);

        Call("before the loss");
        Order.Reset();
        Call("after it");
        Reply(3);
        Assert.Equal(["new 2", "after it 3"], _log);
    }

    /// <summary>The reply comes with its own class, and stays for whoever asks late.</summary>
    [Fact]
    public async Task A_request_can_be_awaited_itself()
    {
        UIRouter.Reset();
        var request = new InviteFriendQ(5);
        UIRouter.Sent(request);
        var awaiter = UIRouter.Awaite(request);
        UIRouter.Dispatch(Info(new InviteFriendP(InviteResult.Busy)), (_, answered) => Assert.Same(request, answered));
        Assert.Equal(InviteResult.Busy, ((InviteFriendP)await awaiter).Result);

        async Task<InviteResult> Ask(InviteFriendQ again) => (await again).Result;
        var answer = Ask(request);
        UIRouter.Dispatch(Info(new InviteFriendP(InviteResult.NotOnline)), (_, answered) => Assert.Null(answered));
        Assert.Equal(InviteResult.NotOnline, await answer);
    }

    sealed class Screen(ModuleEnum modules, Action<ModuleEnum, uint> heard) : IMessageListener
    {
        public ModuleEnum ModuleEnum => modules;
        public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable) => heard(setTag, messageTag);
    }

    [Fact]
    public void Screens_hear_their_modules_latest_first_and_may_leave_meanwhile()
    {
        Screen early = null!, leaving = null!, late = null!, other = null!;
        early = new(ModuleEnum.Dragon, (m, t) => _log.Add($"early {m} {t}"));
        leaving = new(ModuleEnum.Dragon, (_, _) => _log.Add("never"));
        other = new(ModuleEnum.Chat, (_, _) => _log.Add("never"));
        late = new(ModuleEnum.Dragon | ModuleEnum.Hatch, (m, t) =>
        {
            _log.Add($"late {m} {t}");
            UIRouter.UnRegister(leaving);
            UIRouter.UnRegister(late);
            throw new InvalidOperationException("harms none of the others");
        });
        Screen[] all = [early, leaving, other, late];
        foreach (var screen in all) UIRouter.Register(screen);
        UIRouter.Dispatch(Info(new DragonFuseP()));
        UIRouter.Dispatch(Info(new NewDragonP()));
        foreach (var screen in all) UIRouter.UnRegister(screen);
        Assert.Equal(["late Dragon 2", "early Dragon 2", "early Dragon 3"], _log);
    }

    [Fact]
    public void A_listener_keeps_messages_from_one_owner_to_the_next()
    {
        using var world = new World(_time);
        var listener = MessageListener.Create(ModuleEnum.CardBattle, (_, tag, _) => _log.Add($"match {tag}"));
        UIRouter.Dispatch(Info(new EnterBattleFieldP()));
        listener.Dispatch();
        listener.OpenDispatcher = false;
        UIRouter.Dispatch(Info(new NoticeOperationP(new BeginChose())));
        UIRouter.Dispatch(Info(new NoticeOperationP(new EndChose())));
        listener.Dispatch();
        Assert.Equal(["match 0"], _log);

        world.Scenes.Activate(world.Scenes.Create("battle"));
        world.Scenes.Unload(world.Scenes.All.First(s => s.Name == "first"));
        world.NextFrame();
        listener.ReSet((_, _, message) => _log.Add($"battle {((NoticeOperationP)message).Operation.GetType().Name}"));
        listener.OpenDispatcher = true;
        listener.Dispatch();
        Assert.Equal(["match 0", "battle BeginChose"], _log);
        listener.Object.Destroy();
        listener.Dispatch();
        UIRouter.Dispatch(Info(new NoticeOperationP()));
        Assert.Equal(2, _log.Count);
    }

    static ServerMsgInfo Info(IIdUnPackable message) => new(message.UnPackableId, Router.GetRouteInfo(message.UnPackableId)!, message);
}
