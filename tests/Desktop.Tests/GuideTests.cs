/*
 * Runs small guide graphs through the GuideManager on a Phone's home page, and checks which input
 * reaches the targets, when a guide counts as done and when it is given up. Start stores a graph
 * as an asset, resets the guide's flag and the list of heard events, starts the graph and runs a
 * frame. The probes on the targets write to that one list, and IsDone reads the flag from the
 * player. A test runs many guides on the same phone, so targets, their positions and the player's
 * flags carry over from one to the next.
 */
using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg.App;
using Script.AssetManagers;
using static Kelvarin.Desktop.Tests.Phone;

namespace Kelvarin.Desktop.Tests;

/// <summary>A target that notes the events it gets.</summary>
sealed class GuideProbe : Component, IPointerClick, IPointerEnter, IBeginDrag, IEndDrag
{
    /// <summary>
    /// AddTarget puts the test's own list here, so the events of several targets stand in one list
    /// in the order they came.
    /// </summary>
    public List<string> Heard = [];

    public void OnPointerClick(PointerEvent e) => Heard.Add($"{Object.Name} click");
    public void OnBeginDrag(PointerEvent e) => Heard.Add($"{Object.Name} begin");
    public void OnEndDrag(PointerEvent e) => Heard.Add($"{Object.Name} end");

    public void OnPointerEnter(PointerEvent e)
    {
        // Entering without a drag isn't noted, so that plain taps leave only clicks in the list.
        if (e.Dragged is not null) Heard.Add($"{Object.Name} entered by {e.Dragged.Name}");
    }
}

/// <summary>Runs hand-made guide graphs on the real home page, including those that the content build would refuse.</summary>
public sealed class GuideTests : IDisposable
{
    const GuideNameEnum Guide = GuideNameEnum.BreedGuide;

    /// <summary>
    /// Targets are 200 wide and these places at least 240 apart in x, so targets on two of them
    /// don't overlap.
    /// </summary>
    static readonly Vector2 Left = new(300, 1400), Right = new(800, 1400), Nowhere = new(540, 1000);

    readonly Phone _phone = new();
    readonly List<string> _heard = [];
    /// <summary>
    /// Gives each graph a name of its own, so that none is looked up under the name of an earlier
    /// one.
    /// </summary>
    int _graphs;

    static bool IsDone => Player.Current.Guides[Guide];
    static int Node => GuideManager.Instance.GuideNodeId;

    public void Dispose() => _phone.Dispose();

    SceneObject AddTarget(string name, Vector2 center)
    {
        // Created inactive, so that the probe has its list and the marker its name before they
        // come to life.
        var target = new SceneObject(name, Home.Object, active: false);
        var rect = target.Add<RectTransform>();
        (rect.Size, rect.Position) = (new(200), new(center, 0));
        target.Add<Image>();
        target.Add<GuideProbe>().Heard = _heard;
        target.Add<GuideFoucsAble>().SetName(name);
        target.IsActive = true;
        return target;
    }

    /// <summary>The nodes get the ids 2, 3 and so on, after a <see cref="GuideStart"/>; a <see cref="GuideOver"/> follows them.</summary>
    void Start(params IDialogueNode[] nodes)
    {
        // With two nodes the start is 1, the nodes are 2 and 3, and the end is 4. The last node of
        // a graph must therefore name the number of nodes plus 2 to finish it.
        IDialogueNode[] all = [new GuideStart { NextId = 2 }, .. nodes, new GuideOver()];
        var tree = new DialogueTree(1, all.Index().ToDictionary(entry => entry.Index + 1, entry => entry.Item));
        string name = $"test_guide_{++_graphs}";
        AssetManager.UpdateResource($"bin.{name}", DatabaseHelper.Serialize(tree), 1);
        // The flag stays set after a finished guide, so without this IsDone would tell of the
        // former one.
        Player.Current.Guides[Guide] = false;
        _heard.Clear();
        GuideManager.Instance.StartGuideTree(Guide, name);
        _phone.Frame();
    }

    /// <summary>
    /// With callBack at 0 the tap reaches its target as the node ends; with a node's id it is held
    /// until that node is left.
    /// </summary>
    static WaitClick Click(string target, int next, int callBack = 0) =>
        new() { ClickType = InputType.ClickFocus, TargetName = target, InputId = next, CallBackNode = callBack };

    static WaitBeginDrag Grab(string target, int next) => new() { ClickType = InputType.DragFocus, TargetName = target, InputId = next };

    void Pointer(InputEventKind kind, Vector2 at) => _phone.Feed(new InputEvent { Kind = kind, Pointer = InputEvent.Mouse, Position = at });

    void Tap(Vector2 at)
    {
        Pointer(InputEventKind.Press, at);
        Pointer(InputEventKind.Release, at);
    }

    void Drag(Vector2 from, Vector2 to)
    {
        Pointer(InputEventKind.Press, from);
        Pointer(InputEventKind.Move, to);
        Pointer(InputEventKind.Release, to);
    }

    void PressBack() => _phone.Feed(new InputEvent { Kind = InputEventKind.KeyDown, Key = Key.Escape });

    /// <summary>
    /// Settle counts frames, 60 to the second: 3 seconds are 180.
    /// </summary>
    void Wait(float seconds) => _phone.Settle((int)(seconds * 60));

    /// <summary>
    /// An aborted guide isn't marked as done, and leaves nothing on the screen: no call, no
    /// manager's object and no message box, which may exist but must be inactive.
    /// </summary>
    void AssertAborted()
    {
        Assert.False(GuideManager.IsGuiding || IsDone || GuideCallIn.IsOpen);
        Assert.False(GuideManager.Instance.Object.IsActive || DialogueMessageBox.Existing is { Object.IsActive: true });
    }

    [Fact]
    public void Only_the_awaited_event_gets_through()
    {
        var card = AddTarget("card", Left);
        AddTarget("field", Right);

        // The highlight and the accepted area follow a target that moves.
        Start(new ShowFocus { FocusTargets = ["card", "late"], NextId = 3 }, Click("card", 4));
        // Moved after the guide has begun, so the tap on the old place must fail and the one on
        // the new place count.
        card.Transform.Position = new(Nowhere, 0);
        var late = AddTarget("late", new(540, 400));
        Tap(Left);
        Tap(Right);
        var material = GuideManager.Instance.Spotlight.Get<Image>()!.Material!;
        // The card's centre (540, 1000) lies at (0, 40) as seen from (540, 960). Half its size and
        // a margin of 12 make 112, so x goes from -112 to 112 and y from 40 - 112 = -72 to 40 +
        // 112 = 152.
        Assert.Equal(new Vector4(-112, -72, 112, 152), material.GetVector("_ClipRect0"));
        // The second target didn't exist when the guide began, so a filled rectangle shows that it
        // was picked up later.
        Assert.NotEqual(Vector4.Zero, material.GetVector("_ClipRect1"));
        Assert.Empty(_heard);
        Tap(Nowhere);
        Assert.Equal(["card click"], _heard);
        Assert.True(IsDone);
        card.Transform.Position = new(Left, 0);
        late.Destroy();

        // A held-back tap arrives once, when its node is left, and never in a later guide.
        Start(Click("card", 3, callBack: 3), new WaitClick { InputId = 4 });
        Tap(Left);
        Assert.Empty(_heard);
        // The node without a target takes a tap anywhere. Leaving it releases the tap held from
        // the card.
        Tap(Nowhere);
        Assert.Equal(["card click"], _heard);
        Start(new WaitClick { InputId = 3 }, new WaitClick { InputId = 4 });
        // Both taps hit the card and move the guide on, but the card hears neither of them, nor
        // the one from the guide before.
        Tap(Left);
        Tap(Left);
        Assert.Empty(_heard);

        // A press counts before it is released.
        Start(new WaitPointerDown { ClickType = InputType.ClickFocus, TargetName = "card", InputId = 3 });
        Pointer(InputEventKind.Press, Right);
        Assert.False(IsDone);
        Pointer(InputEventKind.Release, Right);
        Pointer(InputEventKind.Press, Left);
        Assert.True(IsDone);
        Pointer(InputEventKind.Release, Left);
        _heard.Clear();

        Start(
            Grab("card", 3),
            new WaitEndDrag { ClickType = InputType.DropFocus, DragTarget = "card", FieldTarget = "field", BackId = 2, InputId = 4 });
        // Starts on the field, not on the awaited card, so it leaves no trace in the list.
        Drag(Right, Left);
        // The card is picked up but dropped beside the field, so BackId leads back to node 2 and
        // the card can be grabbed again.
        Drag(Left, Nowhere);
        Assert.Equal(2, Node);
        Drag(Left, Right);
        // The first two entries are from the failed drop, the other three from the good one, where
        // the field is entered before the drag ends.
        Assert.Equal(["card begin", "card end", "card begin", "field entered by card", "card end"], _heard);
        Assert.True(IsDone);

        Start(new CardOpWaitNode { WaitType = WaitingOpType.PlayCard, WaitCount = 2, NextId = 3 });
        TutorialAgent.CardOpWaiter!.Signal();
        // One signal of two leaves the node waiting; the second one ends the guide and resets the
        // awaited operation.
        Assert.Equal((WaitingOpType.PlayCard, false), (TutorialAgent.WaitOpType, IsDone));
        TutorialAgent.CardOpWaiter.Signal();
        Assert.Equal((WaitingOpType.Invalid, true), (TutorialAgent.WaitOpType, IsDone));

        // The back key does nothing, but a back button that the guide points at closes its window.
        _phone.OpenStore();
        Wait(1);
        var back = FrameStack.Top!.Object.GetAllInChildren<Button>().First(button =>
            button is { IsRunning: true, Object.Name: "RetureButton" });
        // The button is already running, so the marker gets its name only after it was added and
        // has to be registered by hand. AddTarget names its marker while the object is inactive
        // and needs no such call.
        var marker = back.Object.Add<GuideFoucsAble>();
        marker.SetName("back");
        GuideManager.RegisterFocus(marker);
        Start(Click("back", 3));
        PressBack();
        Assert.False(Home.IsVisible);
        Tap(back.Object.Rect!.WorldBounds.Center);
        Assert.True(Home.IsVisible && IsDone);
        // With the guide over, the back key closes the window again.
        _phone.OpenStore();
        PressBack();
        Assert.True(Home.IsVisible);
    }

    [Fact]
    public void A_guide_that_cannot_go_on_frees_the_game()
    {
        var card = AddTarget("card", Left);
        var field = AddTarget("field", Right);
        var say = new ShowSay { Content = "喂？", Time = 0.1f, NextId = 3 };

        // With say as node 2, the node under test is 3 and the end is 4. A missing target must be
        // found out for a click, for the second target of a drag and for a focus to show or hide.
        foreach (var missing in (IDialogueNode[])
            [Click("nobody", 4), new ShowDragOrClick { Target1 = "card", Target2 = "nobody" }, new ShowOrHideFocus { Focus = "nobody" }])
        {
            Start(say, missing);
            // The two waits look one second before and one second after the limit. The 0.1 seconds
            // of say shift it only a little.
            Wait(GuideManager.TargetTimeout - 1);
            Assert.True(GuideManager.IsGuiding);
            Wait(2);
            AssertAborted();
        }

        // What the guide itself has hidden comes back.
        Start(new ShowOrHideFocus { Focus = "card", NextId = 3 }, Click("card", 4));
        // The first node hides the very card that the second waits for, so the guide blocks itself
        // until the time is up.
        Wait(GuideManager.TargetTimeout + 1);
        AssertAborted();
        Assert.True(card.IsActive);

        // The field leaves the screen in the middle of a drag.
        Start(
            Grab("card", 3),
            new WaitEndDrag { ClickType = InputType.DropFocus, DragTarget = "card", FieldTarget = "field", InputId = 4 });
        Pointer(InputEventKind.Press, Left);
        Pointer(InputEventKind.Move, Nowhere);
        field.Transform.Position = new(3000, 0, 0);
        Wait(GuideManager.TargetTimeout + 1);
        // The finger lifts only after the guide was aborted, and still the card must hear exactly
        // one end.
        Pointer(InputEventKind.Release, Nowhere);
        AssertAborted();
        Assert.Equal(["card begin", "card end"], _heard);

        // A guide that ends in the middle of a drag drops it too.
        Start(Grab("card", 3));
        // The guide is over as soon as the drag begins, before the finger moves on or lifts.
        Drag(Left, Nowhere);
        Assert.Equal(["card begin", "card end"], _heard);

        // A card can be dragged by any part that isn't covered.
        var cover = AddTarget("cover", Left + new Vector2(60, 0));
        Start(Grab("card", 3));
        Wait(GuideManager.TargetTimeout + 1);
        Assert.True(GuideManager.IsGuiding);
        cover.Transform.Position = new(Left, 0);
        Wait(GuideManager.TargetTimeout + 1);
        AssertAborted();

        // The target exists and is active, but has no area that a finger could hit.
        cover.Rect!.Size = default;
        Start(Click("cover", 3));
        Wait(GuideManager.TargetTimeout + 1);
        AssertAborted();

        Start(new CardOpWaitNode { WaitType = WaitingOpType.PlayCard, NextId = 3 });
        // Waiting for a card operation has a limit of its own, and no signal is sent here.
        Wait(GuideManager.CardOpTimeout + 1);
        AssertAborted();

        // The aborts above ran without an expected error. From here on the graphs themselves are
        // broken, which is logged.
        _phone.ExpectedError = "was aborted";
        // The broken node is 3 and the end 4. So 99 leads to no node, 0 nowhere, and 3 back to the
        // node itself, which would go round for ever.
        foreach (var broken in (IDialogueNode[])
        [
            new GuideMask { NextId = 99 }, new GuideMask { NextId = 0 }, new GuideMask { NextId = 3 }, new ShowSay(),
            new ShowFocus { FocusTargets = ["card", "card", "card", "card", "card"], NextId = 4 }, new AddNpc { NpcId = 3, NextId = 4 },
            new ShowSystemNotice { NextId = 4 }, new GetCall { AudioName = "ring_chat", NextId = 99 },
        ])
        {
            Start(say, broken);
            Wait(1);
            AssertAborted();
        }
        // The call was the last of the broken nodes, so this checks that its ring has stopped and
        // the background music plays.
        Assert.False(AudioManager.IsPlaying(AudioChannelType.Mutex));
        Assert.True(AudioManager.IsPlaying(AudioChannelType.Background));
        _phone.ExpectedError = "no_such_graph";
        // Called directly, since Start would store a graph under the name. The abort must come
        // within the call, as no frame runs before the check.
        GuideManager.Instance.StartGuideTree(Guide, "no_such_graph");
        AssertAborted();
        _phone.ExpectedError = null;

        Start(say, new WaitClick { InputId = 4 });
        // The guide is still waiting for a tap when the home page is loaded anew.
        _phone.LoadAnew();
        _phone.AwaitIcons();
        AssertAborted();

        // The lost connection's box is on top, and the guide's next message doesn't cover it.
        Start(say, new GetCall { AudioName = "ring_chat", NextId = 4 }, Click(GuideCallIn.AnswerFocus, 0));
        // The connection goes while say is still up for its 0.1 seconds, so the call's turn would
        // come during the wait that follows.
        Logics.Gates.Gate.OnLost();
        Wait(1);
        AssertAborted();
    }

    [Fact]
    public void Guides_start_in_order_and_end_as_their_last_node_says()
    {
        var done = Player.Current.Guides;
        (done[GuideNameEnum.FirstCallIn], done[GuideNameEnum.ClickMap]) = (false, false);
        // ClickMap must not start while FirstCallIn is still to be done, and Invalid and End start
        // nothing either.
        GuideManager.CheckGuide([GuideNameEnum.Invalid, GuideNameEnum.ClickMap, GuideNameEnum.End]);
        Assert.False(GuideManager.IsGuiding);

        // A player who has won a fight skips the map guides.
        done[GuideNameEnum.EnterMap] = false;
        var screen = new SceneObject("map", Home.Object, active: false);
        screen.Add<CheckDialogueGuide>().GuideNames = [GuideNameEnum.EnterMap];
        // The check runs when the object becomes active, so the names are set before. It marks
        // ClickMap too, which is still open from above.
        screen.IsActive = true;
        Assert.True(done[GuideNameEnum.ClickMap] && done[GuideNameEnum.EnterMap] && !GuideManager.IsGuiding);
        done[GuideNameEnum.FirstCallIn] = true;

        // A second call rings again, although the first one's panel still exists.
        for (int call = 0; call < 2; call++)
        {
            // The tap's own next node is 0, so the end, node 4, is reached through AnswerId.
            Start(new GetCall { AudioName = "sound_tap", NextId = 3, AnswerId = 4 }, Click(GuideCallIn.AnswerFocus, 0));
            Tap(GuideManager.GetFocus(GuideCallIn.AnswerFocus)!.Object.Rect!.WorldBounds.Center);
            Wait(3);
            Assert.True(IsDone);
        }

        // A guide can mark another as done, and a part of a card is named after both.
        var view = Home.Instantiate<FieldCardRenderer>(AddTarget("view", Left));
        view.Display(1, null);
        // The view shows card 1, and the part is found under the card's name, a bar and its
        // object's name.
        var part = new SceneObject("skill", view.Object).Add<CardFocusAble>();
        part.Initailize();
        GuideManager.RegisterFocus(part);
        done[GuideNameEnum.AddFriend] = false;
        Start(
            new FinishGuide { GuideName = GuideNameEnum.AddFriend, NextId = 3 },
            new OpenCardTutoSkip { NextId = 4 },
            new ShowOrHideFocus { Focus = "甘露水母|skill", NextId = 5 });
        Assert.True(done[GuideNameEnum.AddFriend] && IsDone && !part.Object.IsActive);

        // An icon on another page is brought into view.
        _phone.Install(20);
        // Puts the view on the first page, so that the icon taken from the third is out of sight.
        Home.SwitchPage(0);
        Wait(1);
        int far = Pages[2].Boxs[0].AppId;
        Start(new ShowDragOrClick { Target1 = $"App{far}", NextId = 3 });
        Wait(1);
        Assert.True(IsDone);

        // A recorded dragon that is gone is replaced by the one of the lowest level.
        int[] dragons = [.. Apps.GetApplicationIds().Select(id => Apps.GetApplication(id)!)
            .Where(app => app.CfgId == (int)AppType.Breed).Select(app => app.ExtraInfo!.Id)];
        // The last dragon gets level 1 and the others 5, so taking simply the first one would fail
        // the test.
        foreach (int id in dragons) Player.Current.Dragons.DragonDict[id] = new() { Id = id, CfgId = 1, Level = id == dragons[^1] ? 1 : 5 };
        Player.Current.Persistent.LastGuideDragon = 987654;
        Start(new OpenDragon());
        _phone.Until(() => _phone.World.Scenes.Find("PropertyPanel") is { IsActiveInTree: true });
        Assert.Equal(dragons[^1], BreedManager.Instance.DragonInfo.Id);
        Assert.Equal((dragons[^1], true), (Player.Current.Persistent.LastGuideDragon, IsDone));

        // What a guide keeps up ends with the next home page, or with the player.
        var former = HomePage.Instance;
        // The graph stops here but guiding goes on, and the guide isn't marked as done.
        Start(new RunScene { SceneName = LoadScene.MainScene, KeepGuiding = true, DoNotUpdate = true });
        Assert.True(GuideManager.IsGuiding && !GuideManager.IsGraphRunning && !IsDone);
        // The old page stays in place until the scene has changed, so a page must be there and be
        // another one.
        _phone.Until(() => HomePage.Instance is { } home && home != former);
        Assert.False(GuideManager.IsGuiding);
        Start(new GuideOver { KeepGuiding = true });
        Assert.True(GuideManager.IsGuiding && !GuideManager.IsGraphRunning);
        Player.OnClose();
        Assert.False(GuideManager.IsGuiding);
    }
}
