/*
 * Lays out a grid of buttons from the Samples table; each one opens a popup of the game, and most
 * write the player's answer into one shared label. Build first sets up a second canvas for the
 * popups, then hands the label to whichever sample is pressed. Samples that end in a choice go
 * through Ask, which awaits the box and turns its result into text. The _isLong flag is read
 * whenever a text is made, so the "long" button changes the boxes opened after it.
 */
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using RewardType = Kelvarin.Rules.Diary.RewardType;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Every box of the game with something in it, the toast, and windows that cover each other.</summary>
[GalleryPage("boxes", "弹窗", Order = 8, NeedsContent = true)]
static class BoxesPage
{
    /// <summary>
    /// The table is made once, but its lambdas run at each press, so Say, Title and Picture are
    /// evaluated then and see the current _isLong. The order of the rows is the order of the
    /// buttons.
    /// </summary>
    static readonly (string Name, string Caption, Action<Label> Open)[] Samples =
    [
        ("caution", "提醒", told => Ask(told, Box.DisplayCaution(Say("昵称里有不能用的字，换一个吧"), isAutoHide: false))),
        ("cancel", "确认", told => Ask(told, Box.DisplayCancel(Say("删除后，对方也看不到你的动态了。确定吗？"), () => told.Text = "已删除"))),
        ("hint", "标题", told =>
            Ask(told, Box.DisplayTitleHint(Title("退出登录"), Say("下次回来要重新输入密码。\n<color=#FFB454>没有保存的进度不会丢失。</color>"), "退出"))),
        ("gold", "金币", told => Box.DisplayRwd(MsgBoxRwdType.GoldRwd, 1200)),
        ("diamond", "钻石", told => Box.DisplayRwd(MsgBoxRwdType.DiamondRwd, 60)),
        ("ball", "龙珠", told => Box.DisplayRwd(MsgBoxRwdType.EquipRwd, 1)),
        ("egg", "龙蛋", told => Ask(told, Box.DisplayEgg(MsgBoxEggType.Hatch, Picture("icon_dragon_ball")))),
        ("sell", "出售", told => Ask(told, Box.DisplaySell(350))),
        ("goods", "物品", told => Ask(told, Box.DisplayGoodsRwd(Picture("icon_gift"), Say("生日礼物"), 3, isGift: true))),
        ("head", "头像", told => Ask(told, Box.DisplayHeadRwd(Picture("head_storm_kid")))),
        ("code", "兑换码", told => Box.DisplayExchangeGiftCode(code => told.Text = $"兑换「{code}」")),
        ("invite", "约战", told => Ask(told, Box.DisplayInviteMatch(Say("正在等待「小灯笼」回应")))),
        ("invited", "应战", told => Ask(told, Box.DisplayBeInviteMatch(Say("「小灯笼」想和你来一局")))),
        ("npc", "赠礼", told => Box.DisplayNpcSendGift(Picture("prize_dragon_ball"), Say("会发光的旧纽扣"), () => told.Text = "收下了")),
        ("app", "解锁", told => Ask(told, Box.DisplayUnlockApp(Cfg<AppCfgs>()[(int)NetMsg.App.AppType.Music]!, Title("新应用可以安装了")))),
        ("eggs", "蛋满了", told => Box.DisplaySginEggFull(() => told.Text = "去整理")),
        ("diary", "日记", told => Ask(
            told,
            Box.DisplayDiaryReward(new() { Type = RewardType.Diamond, RwdIcon = "prize_diamond", RwdName = Say("钻石"), RwdAmount = 30 }))),
        ("network", "断网", told => Box.DisplayNetException("https://example.org")),
        ("message", "消息", told => Ask(told, MessageBox.ShowCommon(Say("今晚的月亮很圆，记得抬头看看。")))),
        ("own look", "自定", told => Ask(told, Dressed(Say("这颗珠子要送给小龙吗？")))),
        ("toast", "气泡", told => FlyTip.Show(Say("已保存到相册"))),
        ("wish", "心愿", async told =>
        {
            // The label changes only once ShowMessage has completed. As the delegate is an Action,
            // this lambda is async void: the button's handler returns at the first await, and
            // nobody can await the rest.
            await TaskReminder.Instance.ShowMessage("心愿达成", "给朋友打一个电话", Wish);
            told.Text = "奖励都收下了";
        }),
        ("time", "时长", told => Ask(told, AntiAddictionMsgBox.Instance.Show(Say("今天已经玩了很久，让眼睛歇一歇吧。")))),
        ("busy", "忙碌", told => Work(told, HttpAsync.Instance)),
        ("window", "窗口", told => SampleWindow.Open()),
        ("long", "长文字", told => told.Text = (_isLong = !_isLong) ? "现在每个弹窗都说很多话" : "点一个试试"),
    ];

    /// <summary>The boxes get the longest texts that they have to bear.</summary>
    static bool _isLong;

    /// <summary>
    /// Texts must pass through here as the box opens; one stored earlier would keep the length it
    /// had then.
    /// </summary>
    static string Say(string text) => _isLong ? $"{text}你的手机只剩下很少的空间了。要把三个月前收到的照片、语音和还没有听完的歌都搬到云端去吗？没有网络的时候就看不到它们了。" : text;
    static string Title(string text) => _isLong ? $"{text}，还有三个月前的照片" : text;

    /// <summary>
    /// Each read builds a new configuration with new reward objects, so two runs of the sample
    /// share none of them.
    /// </summary>
    static WishMissionCfg Wish => new()
    {
        Rewards =
        [
            new DiamondReward { Number = 30, Icon = "prize_diamond", Desc = "钻石" },
            new EquipReward { Level = 2, Icon = "prize_dragon_ball", Desc = "龙珠" },
        ],
    };

    static SimpleMsgBox Box => SimpleMsgBox.Instance;

    public static void Build(SceneObject page)
    {
        // Runs before the buttons exist, so that a press finds the popup canvas and its window
        // layer in place.
        AddCanvas();
        var told = page.Text("点一个试试", 48, 12, 984, 60, 36, Look.Haze, Alignment.Center, name: "told");
        const int columns = 3;
        for (int i = 0; i < Samples.Length; i++)
        {
            var (name, caption, open) = Samples[i];
            // Column is i % 3 and row is i / 3: for i = 4 that is column 1, row 1, at x = 48 + 336
            // = 384 and y = 96 + 136 = 232. The step of 336 leaves a gap of 24 between buttons 312
            // wide. The variable open belongs to one pass of the loop, so each button keeps its
            // own sample.
            page.Button(name, caption, 48 + i % columns * 336, 96 + i / columns * 136, 312, Parts.PlainButton, () => open(told));
        }
    }

    /// <summary>A canvas for the game's popups, over the gallery.</summary>
    static void AddCanvas()
    {
        var canvas = new SceneObject("boxes");
        canvas.Add<Canvas>().SortingOrder = 1;
        // Has to come before the next line, which reads WindowsLayer to parent the home object to
        // it.
        CanvasHelper.Build(canvas);
        new SceneObject("home", CanvasHelper.WindowsLayer).Add<SampleHome>();
    }

    /// <summary>
    /// Any result other than Ok is reported as a cancel. The method is async void, so the sample
    /// returns while the box is still open and the label is written when the answer comes.
    /// </summary>
    static async void Ask(Label told, Auxiliary.Awaiters.ActionAwaiter<MessageBoxButton> question) =>
        told.Text = await question == MessageBoxButton.Ok ? "点了确定" : "点了取消";

    /// <summary>
    /// Lets a MessageBox use the same path: its awaiter is passed on, and the other overload awaits
    /// that.
    /// </summary>
    static void Ask(Label told, MessageBox question) => Ask(told, question.GetAwaiter());

    /// <summary>A message box in a caller's own style, which is applied again only after another caller has used the box.</summary>
    static MessageBox Dressed(string question)
    {
        var box = MessageBox.Instance;
        // The box is one shared instance, and its Tag tells whose style it wears. While the tag is
        // still this page's, the styling below is skipped; a caller that sets another tag makes it
        // run again.
        if (box.Tag != nameof(BoxesPage))
        {
            box.SetStyle(MessageBoxStyle.Picture | MessageBoxStyle.Text | MessageBoxStyle.Ok | MessageBoxStyle.Cancel);
            box.SetBackground(Picture("popup"), new(760, 520));
            box.SetPicture(Picture("prize_dragon_ball"), new(180));
            box.SetTextColor(Look.Lamp);
            box.SetButton(Picture("button_plain"), new(280, 100), Kelvarin.Data.Color.White, "送给它", "再等等");
            box.Tag = nameof(BoxesPage);
        }
        // Stays outside the condition, since the question can differ between two calls that share
        // the style.
        box.SetText(question, 640);
        return box.Show(0);
    }

    /// <summary>Two jobs that overlap; the overlay stays until both are done.</summary>
    static async void Work(Label told, HttpAsync overlay)
    {
        told.Text = "忙着";
        overlay.Show(true);
        overlay.Show(true);
        await told.Delay(0.8f);
        // Each Show(true) needs its own Show(false). After 0.8 s one of the two jobs is still
        // open, and only the second call, at about 1.6 s, ends the last one.
        overlay.Show(false);
        await told.Delay(0.8f);
        overlay.Show(false);
        told.Text = "忙完了";
    }

    static Sprite Picture(string name) => name.LoadSprite(null);
    static T Cfg<T>() where T : class => Helper.getCfg<T>(null);
}
