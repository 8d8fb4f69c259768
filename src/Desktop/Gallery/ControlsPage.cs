/*
 * Shows the input controls on one page and lets their callbacks write what happened into a single
 * label through the local function Tell. The controls are independent but for two links: the
 * unlock button switches another button on and off, and the nickname field drives a counter that
 * sits inside it. Row draws the captions of the settings panel, and Choice assembles a group of
 * exclusive toggles by hand.
 */
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Buttons, switches, sliders, a choice, a drop-down and text fields.</summary>
[GalleryPage("controls", "控件", Order = 1)]
static class ControlsPage
{
    public static void Build(SceneObject page)
    {
        // Made first because the callbacks below capture it, although it stands at the bottom of
        // the page.
        var told = page.Text("点一点，试一试。", 48, 1480, 984, 60, 32, Look.Haze, Alignment.Center, name: "told");
        void Tell(string text) => told.Text = text;

        var panel = page.Area("settings", 48, 20, 984, 372, Parts.Panel).Object;
        Row(panel, 0, "音乐", "主题曲与场景音乐");
        panel.Switch("music", 824, 30, isOn: true, on => Tell(on ? "音乐已打开" : "音乐已关闭"));
        Row(panel, 124, "音效", "点击、对决与通话");
        panel.Switch("sound", 824, 154, isOn: false, on => Tell(on ? "音效已打开" : "音效已关闭"));
        Row(panel, 248, "音量", "拖动圆点，或点在线上");
        panel.Slider("volume", 470, 266, 460, 0.6f, value => Tell($"音量 {value * 100:0}%"));

        int taps = 0;
        // Starts locked, so its callback can run only after the unlock button has made it
        // interactable.
        var locked = page.Button("locked", "等级不足", 558, 564, 474, Parts.PlainButton, () => Tell("已解锁的按钮"));
        locked.Interactable = false;
        // The counter is a captured local: it goes up before it is shown, so the first press reads
        // 1, and it lasts as long as the page's button.
        page.Button("confirm", "确定", 48, 428, 474, Parts.MainButton, () => Tell($"点了 {++taps} 次"));
        page.Button("unlock", "解锁", 558, 428, 474, Parts.PlainButton, () =>
        {
            locked.Interactable = !locked.Interactable;
            Tell(locked.Interactable ? "右下的按钮可以点了" : "又锁上了");
        });
        Choice(page, Tell);

        page.DropDown("deck", 48, 700, 474, ["第一套卡组", "第二套卡组", "第三套卡组", "第四套卡组"], index => Tell($"换成第 {index + 1} 套"));
        var password = page.Field("password", "密码", 558, 700, 474);
        password.ContentType = ContentType.Password;
        // Only the length is told, which keeps the typed password out of the label.
        password.EndEdit.Add(text => Tell($"密码有 {text.Length} 位"));

        var name = page.Field("nickname", "给自己起个名字", 48, 848, 984);
        name.CharacterLimit = 12;
        // A child of the field, so its position counts from the field's corner: 800 + 136 = 936
        // leaves 48 units to the right edge at 984.
        var count = name.Object.Text("0/12", 800, 0, 136, 112, 28, Look.Haze, Alignment.Right, name: "count");
        // Follows each change while typing, whereas EndEdit waits until editing is over. The 12
        // here and in the starting text must match CharacterLimit.
        name.ValueChanged.Add(text => count.Text = $"{text.Length}/12");
        name.EndEdit.Add(text => Tell(text == "" ? "名字还空着" : $"你好，{text}"));

        var note = page.Field("note", "写几行话……\n回车换行，Ctrl+A 全选，双击也可以。", 48, 996, 984, 420);
        note.LineType = LineType.MultiLineNewline;
        note.EndEdit.Add(text => Tell($"写了 {text.Length} 个字"));
    }

    static void Row(SceneObject panel, float top, string title, string detail)
    {
        panel.Text(title, 48, top + 16, 400, 52, 36);
        panel.Text(detail, 48, top + 66, 420, 40, 28, Look.Haze);
        // The first row has top 0, where a line would lie on the panel's edge; the others get one
        // above them, such as at 124.
        if (top > 0) panel.Box("line", 48, top, 888, 2).Add<Image>().Color = Look.Slate;
    }

    /// <summary>One of four, as a group of toggles.</summary>
    static void Choice(SceneObject page, Action<string> tell)
    {
        var group = page.Box("elements", 48, 564, 474, 112);
        var line = group.Add<HorizontalLayoutGroup>();
        (line.Spacing, line.ChildForceExpandWidth, line.ChildForceExpandHeight) = (10, true, true);
        var toggles = group.Add<ToggleGroup>();
        for (int i = 0; i < Look.Elements.Length; i++)
        {
            string element = Look.ElementNames[i];
            var color = Look.Elements[i];
            var back = group.Area($"element {i}", 0, 0, 100, 112, new Shape(24, color.Shade(-0.55f), color.Shade(-0.65f)));
            var toggle = back.Object.Add<Toggle>();
            var mark = back.Object.Area(
                "ring", 0, 0, 10, 10, new Shape(24, color.Shade(0.1f), color.Shade(-0.15f)) { Line = Look.Lamp, LineWidth = 6 });
            // Stretches the ring over its toggle, so the 10 by 10 given above is only a starting
            // size.
            mark.RectTransform.Fill();
            // The ring lies over the toggle's background and would otherwise catch the pointer in
            // its place.
            mark.RaycastTarget = false;
            back.Object.Text(element, 0, 0, 10, 10, 44, alignment: Alignment.Center, bold: true).RectTransform.Fill();
            (toggle.Transition, toggle.PressedScale, toggle.Graphic, toggle.Group, toggle.IsOn) =
                (Transition.None, 0.94f, mark, toggles, i == 0);
            // A change of choice raises this for the toggle that goes off as well, so only the one
            // that goes on speaks. It is added after IsOn was set, so the initial choice leaves
            // the label's greeting alone.
            toggle.ValueChanged.Add(on =>
            {
                if (on) tell($"选了「{element}」");
            });
        }
    }
}
