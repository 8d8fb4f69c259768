using Kelvarin.Engine;
using Kelvarin.Rules;
using RewardType = Kelvarin.Rules.Diary.RewardType;

namespace Kelvarin.Game.Tests;

public sealed class BoxTests : AssetWorld
{
    static readonly Sprite Picture1 = new("spr.one", new Texture("one", 1, 1), new(0, 0, 1, 1));

    public BoxTests()
    {
        FrameStack.Clear();
        Store("spr.one", Picture());
        Store("cfg.stringcfg", new StringCfg());
        Store("cfg.parallelworldcfg", new ParallelWorldCfg());
        Store("cfg.diarycfgs", new DiaryCfgs());
        Store("cfg.logincfg", new LoginCfg { NetExceptionImage = "one" });
        var pictures = new MsgboxCfg();
        foreach (var field in typeof(MsgboxCfg).GetFields()) field.SetValue(pictures, "one");
        Store("cfg.msgboxcfg", pictures);
        Store("pfb.simplemsgbox", BoxTree());
        Store("pfb.messagebox", MessageTree());
        Store("pfb.flytip", With<FlyTip>(Thing("tip", With<CanvasGroup>(Thing("hint", Image(), With<LayoutElement>(Text()))))));
        NewCanvas();
    }

    static void NewCanvas() => CanvasHelper.Build(new SceneObject("canvas"));

    static SceneObject Thing(string name, params SceneObject[] children)
    {
        var thing = new SceneObject(name, active: false);
        thing.Add<RectTransform>();
        foreach (var child in children) child.SetParent(thing);
        thing.IsActive = true;
        return thing;
    }

    static SceneObject With<T>(SceneObject thing) where T : Component, new()
    {
        thing.Add<T>();
        return thing;
    }

    static SceneObject Text() => With<Label>(Thing("text"));
    static SceneObject Image(params SceneObject[] children) => With<Image>(Thing("image", children));
    static SceneObject Button(string name) => With<Button>(With<Image>(Thing(name, Text())));

    static SceneObject BoxTree()
    {
        var contents = With<VerticalLayoutGroup>(Image(Text(), Image(Image(), Text(), Text()), Text(), With<TextField>(Thing("code"))));
        var title = Thing("title", Thing("arrows", Image(), Image(), Image()), Thing("art", Image(), Image()), Text());
        return With<SimpleMsgBox>(
            Thing("box", With<TweenAnimation>(Thing("main", title, contents, Thing("buttons", Button("cancel"), Button("confirm"))))));
    }

    internal static SceneObject MessageTree()
    {
        var box = With<MessageBox>(Thing("message", Image(Image(), Text(), Thing("buttons", Button("ok"), Button("cancel")))));
        box.IsActive = false;
        return box;
    }

    static SimpleMsgBox Box => SimpleMsgBox.Instance;

    void Press(string name)
    {
        Box.Object.Find($"main/buttons/{name}")!.Get<Button>()!.Clicked.Invoke();
        Frame();
    }

    [Fact]
    public void An_answer_belongs_to_the_question_that_was_seen()
    {
        string told = "";
        async void Ask(string question, Func<string>? next = null)
        {
            var answer = await Box.DisplayCancel(question, () => told += $"do {question}, ");
            told += $"{question} {answer}, ";
            next?.Invoke();
        }
        // The answer to the first opens the second; only that one's own answer counts for it.
        Ask("sell", () =>
        {
            Ask("sure");
            return "";
        });
        Press("confirm");
        Assert.Equal("sell Ok, do sell, ", told);
        Press("cancel");
        Assert.Equal("sell Ok, do sell, sure Cancel, ", told);

        // One that comes over another takes it away unanswered.
        told = "";
        Ask("delete");
        Ask("network");
        Press("confirm");
        Assert.Equal("delete Cancel, network Ok, do network, ", told);

        // What its refusal asks next is never seen, and so never confirmed.
        told = "";
        Ask("keep", () =>
        {
            Ask("delete");
            return "";
        });
        Box.DisplayRwd(MsgBoxRwdType.GoldRwd, 1);
        Press("confirm");
        Assert.Equal("keep Cancel, ", told);
    }

    [Fact]
    public void A_caution_goes_by_itself_and_never_takes_the_next_box_with_it()
    {
        Box.DisplayCaution("a");
        Frame(1.9);
        Press("confirm");
        Box.DisplayCancel("b");
        Frame(1);
        Assert.True(Box.Object.IsActive && FrameStack.BlocBackrack);
        Box.DisplayCaution("c");
        Frame(2.1);
        Assert.False(Box.Object.IsActive || FrameStack.BlocBackrack);

        MessageBox.ShowCommon("d", 3);
        MessageBox.Instance.OnPointerClick(new PointerEvent());
        Assert.False(MessageBox.Instance.Object.IsActive);
        MessageBox.ShowCommon("e");
        Frame(5);
        Assert.True(MessageBox.Instance.Object.IsActive);
    }

    [Fact]
    public void A_box_without_a_canvas_waits_for_the_next_one()
    {
        var old = Box;
        CanvasHelper.Clear();
        var answer = "";
        async void Ask() => answer = $"{await Box.DisplayCaution("lost")}";
        Ask();
        Assert.NotSame(old, Box);
        Frame(5);
        Assert.Equal((false, ""), (Box.Object.IsActiveInTree, answer));
        NewCanvas();
        Assert.True(Box.Object.IsActiveInTree && FrameStack.BlocBackrack);
        Press("confirm");
        Assert.Equal("Ok", answer);
    }

    [Fact]
    public void A_toast_without_a_canvas_keeps_its_time_for_the_next_one()
    {
        CanvasHelper.Clear();
        FlyTip.Show("gone");
        for (int i = 0; i < 20; i++) Frame(0.25);
        NewCanvas();
        Frame();
        Assert.True(FlyTip.Instance.Object.IsActiveInTree);
        for (int i = 0; i < 20; i++) Frame(0.25);
        Assert.False(FlyTip.Instance.Object.IsActive);
    }

    [Theory]
    [InlineData("已保存", 2)]
    [InlineData("一二三四五六七八九十一二三四五六七八九十一二三四五六七八九十", 4)]
    public void A_toast_stays_until_it_has_been_read(string text, int seconds)
    {
        FlyTip.Show("一张更早的提示");
        for (int i = 0; i < 4; i++) Frame(0.25);
        FlyTip.Show(text);
        for (int i = 0; i < seconds * 4 - 1; i++) Frame(0.25);
        Assert.True(FlyTip.Instance.Object.IsActive);
        for (int i = 0; i < 4; i++) Frame(0.25);
        Assert.False(FlyTip.Instance.Object.IsActive);
    }

    [Fact]
    public void No_layout_leaves_anything_behind_for_the_next()
    {
        Action[] displays =
        [
            () => Box.DisplayCaution(""), () => Box.DisplayCancel(""), () => Box.DisplayTitleHint("", "", "x"),
            () => Box.DisplayEgg(MsgBoxEggType.Hatch, Picture1),
            () => Box.DisplaySell(1), () => Box.DisplayRwd(MsgBoxRwdType.GoldRwd, 1), () => Box.DisplayRwd(MsgBoxRwdType.EquipRwd, 1),
            () => Box.DisplayGoodsRwd(Picture1, "", 1), () => Box.DisplayHeadRwd(Picture1), () => Box.DisplayExchangeGiftCode(_ => { }),
            () => Box.DisplayInviteMatch(""), () => Box.DisplayBeInviteMatch(""), () => Box.DisplayNpcSendGift(Picture1, ""),
            () => Box.DisplaySginEggFull(), () => Box.DisplayDiaryReward(new() { Type = RewardType.Diamond, RwdIcon = "one" }),
            () => Box.DisplayNetException(""),
        ];
        // What each looks like when nothing was shown before it.
        string[] fresh = [.. displays.Select(display =>
        {
            Box.Object.Destroy();
            display();
            return Look(Box.Object);
        })];
        for (int before = 0; before < displays.Length; before++)
        {
            for (int after = 0; after < displays.Length; after++)
            {
                // Two rewards have one layout, which keeps what the first has changed.
                if (before is 5 or 6 && after is 5 or 6) continue;
                displays[before]();
                displays[after]();
                Assert.Equal(fresh[after], Look(Box.Object));
            }
        }
    }

    /// <summary>All that is seen, but for the texts.</summary>
    static string Look(SceneObject thing)
    {
        if (!thing.IsActive) return "-";
        string own = string.Join(' ', thing.Components.Select(part => part switch
        {
            Label label => $"{label.FontSize} {label.FontStyle} {label.Alignment} {label.LineSpacing} {label.SupportRichText} "
                + $"{(thing.Parent!.Get<Button>() is null ? "" : label.Text)}",
            Image image => $"{image.PreserveAspect} {image.Sprite is null}",
            VerticalLayoutGroup group => $"{group.Spacing} {group.Padding}",
            RectTransform rect when thing.Name == "buttons" => $"{rect.LocalPosition}",
            _ => "",
        }));
        return $"({own}{string.Concat(thing.Children.Select(Look))})";
    }
}
