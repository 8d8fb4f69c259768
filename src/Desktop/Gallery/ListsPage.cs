/*
 * Shows two ListView lists that fill their items on demand: a long conversation and a grid of
 * numbered tiles. Build adds the templates, then calls Begin with a provider that takes an item by
 * template name and fills it for the index asked for. Items serve many indices, so what belongs to
 * a line, such as being opened, is kept by index in a set and written again by Fill.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>A conversation of a hundred thousand lines, all of different height, and a grid.</summary>
[GalleryPage("lists", "列表", Order = 2)]
static class ListsPage
{
    const int Lines = 100_000;

    static readonly string[] Sayings =
    [
        "今晚的灯真好看。", "你吃饭了吗？", "刚刚孵出一条小龙，绿色的，一直打喷嚏，把窗帘点着了。", "哈哈", "对决赢了三场，输了一场，最后那张雷卡抽得正是时候。",
        "明天下雨，记得带伞。", "我在河边散步，遇到一只会说话的怪物。它问我借了五个金币，说下个月还，可我总觉得它不会回来了。", "好的", "晚安",
    ];

    public static void Build(SceneObject page)
    {
        var opened = new HashSet<int>();
        var panel = page.Area("chat", 48, 20, 984, 890, Parts.Panel).Object;
        var list = panel.Scroller<ListView>("lines", 24, 24, 916, 842);
        list.VerticalScrollbar = panel.ScrollBar("bar", 952, 24, 842);
        list.Templates.Add(new ListTemplate { Template = MakeLine(list.Object, "theirs", isOwn: false) });
        list.Templates.Add(new ListTemplate { Template = MakeLine(list.Object, "own", isOwn: true) });

        ListItem? Provide(ListView from, int index)
        {
            // Every third line is one's own: indices 2, 5, 8 and so on. The names must match those
            // given to MakeLine.
            if (from.NewItem(index % 3 == 2 ? "own" : "theirs") is not { } item) return null;
            // The label is searched for once per item and then kept in UserObject.
            var text = (Label)(item.UserObject ??= item.Object.GetInChildren<Label>()!);
            // The click handler may be added only once per item, or a reused one would toggle
            // several times per click. It reads item.Index when clicked, since the index passed to
            // Provide is only that of the first use.
            if (!item.IsInitialized)
            {
                item.IsInitialized = true;
                item.Object.GetInChildren<Button>()!.Clicked.Add(() =>
                {
                    // Remove returns false if the line was not open, and only then is it added, so
                    // each click toggles.
                    if (!opened.Remove(item.Index)) opened.Add(item.Index);
                    Fill(text, item.Index, opened);
                });
            }
            Fill(text, index, opened);
            return item;
        }

        list.Begin(Lines, Provide);
        // int.MaxValue means the end whatever the count is, so it stays right when lines are
        // added.
        list.MoveTo(int.MaxValue);
        page.Button("first", "到顶", 48, 940, 228, Parts.PlainButton, () => list.MoveTo(0), 80);
        page.Button("last", "到底", 300, 940, 228, Parts.PlainButton, () => list.MoveTo(int.MaxValue), 80);
        page.Button("more", "说一句", 552, 940, 228, Parts.MainButton, () =>
        {
            // Keeps the position while the count grows; the next call then moves to the new line.
            list.SetCount(list.Count + 1, resetPosition: false);
            list.MoveTo(int.MaxValue);
        }, 80);
        page.Button("refresh", "收起", 804, 940, 228, Parts.PlainButton, () =>
        {
            opened.Clear();
            // Clearing the set changes no label; the items shown have to be filled again.
            list.Refresh();
        }, 80);
        BuildGrid(page);
    }

    static void Fill(Label text, int index, HashSet<int> opened)
    {
        // Within nine lines, steps of 7 reach all nine sayings, and index / 9 shifts the order by
        // one for the next nine. Index 10 gives 70 + 1 = 71, and 71 % 9 = 8, the last saying.
        string saying = Sayings[(index * 7 + index / 9) % Sayings.Length];
        text.Text = $"<color=#A3ADD8><size=26>{index + 1}</size></color>  {saying}"
            + (opened.Contains(index) ? "\n\n展开了：这一条变高，别的让开，你正在看的不会跳走。" : "");
        // Measured after the text is set. Text wider than 640 has to wrap, which makes its line
        // higher.
        text.Get<LayoutElement>()!.PreferredWidth = Math.Min(text.Layout.PreferredWidth + 1, 640);
    }

    static SceneObject MakeLine(SceneObject parent, string name, bool isOwn)
    {
        var line = parent.Box(name, 0, 0, 916, 100);
        var group = line.Add<VerticalLayoutGroup>();
        (group.Padding, group.ChildAlignment) = (new(0, 0, 8, 8), isOwn ? Alignment.TopRight : Alignment.TopLeft);
        line.Add<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;
        var color = isOwn ? Color.Parse("#31508F") : Look.Ink;
        var bubble = line.Area("bubble", 0, 0, 100, 100, new Shape(32, color.Shade(0.05f), color) { Height = 80 }).Object;
        var inside = bubble.Add<HorizontalLayoutGroup>();
        inside.Padding = new(32, 32, 18, 18);
        bubble.Add<Button>().Transition = Transition.None;
        // Fill needs this LayoutElement on the label to set the width.
        bubble.Text("", 0, 0, 10, 10, 34).Object.Add<LayoutElement>();
        return line;
    }

    static void BuildGrid(SceneObject page)
    {
        var panel = page.Area("grid", 48, 1056, 984, 550, Parts.Panel).Object;
        var grid = panel.Scroller<ListView>("tiles", 12, 12, 960, 526);
        var tile = grid.Object.Box("tile", 0, 0, 216, 216);
        var face = tile.Area("face", 0, 0, 192, 192, new Shape(48, Color.White, Color.White.Shade(-0.2f)));
        face.RectTransform.Middle();
        tile.Text("", 0, 0, 216, 216, 60, alignment: Alignment.Center, bold: true);
        grid.Templates.Add(new ListTemplate { Template = tile, Padding = 12 });
        grid.ItemsPerLine = 4;
        grid.Begin(400, (list, index) =>
        {
            var item = list.NewItem("tile")!;
            // Adding index / 4 shifts each row by one colour, so tiles below each other differ:
            // index 0 gets colour 0, index 4 gets 5 % 4 = 1.
            item.Object.GetInChildren<Image>()!.Color = Look.Elements[(index + index / 4) % 4].Shade(-0.15f);
            item.Object.GetInChildren<Label>()!.Text = $"{index + 1}";
            return item;
        });
    }
}
