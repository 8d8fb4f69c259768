using System.Globalization;
using Kelvarin.Data;
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

public class TextLayoutTests
{
    static TextLayout Layout(string text, float width, float height = 1000) =>
        new() { Text = text, Size = 10, Area = new(0, 0, width, height) };

    static string Lines(TextLayout layout)
    {
        var starts = Enumerable.Range(0, layout.LineCount).Select(i => layout.LineStart(i).Index).Append(layout.Text.Length).ToArray();
        return string.Join('|', starts.Zip(starts[1..], (from, to) => layout.Text[from..to]));
    }

    // Four Chinese characters fit into a line.
    [Theory]
    [InlineData("一二三四五六", "一二三四|五六")]
    [InlineData("一二三四，五", "一二三|四，五")]
    [InlineData("一二三四！”五", "一二三|四！”五")]
    [InlineData("一二三（四）", "一二三|（四）")]
    [InlineData("一二三……四", "一二|三……四")]
    [InlineData("一二三四 五", "一二三四 |五")]
    [InlineData("一二hello三", "一二|hello三")]
    [InlineData("一二三3.14元", "一二三|3.14元")]
    [InlineData("一二三don’t", "一二三|don’t")]
    [InlineData("一二三\"四\"", "一二|三\"四\"")]
    [InlineData("a word or two", "a word |or two")]
    [InlineData("，，，，，，", "，，，，|，，")]
    [InlineData("𠀀𠀁𠀂𠀃𠀄", "𠀀𠀁𠀂𠀃|𠀄")]
    [InlineData("一二三\U0001FAFF四", "一二三|\U0001FAFF四")]
    [InlineData("一\r\n\n二\n", "一\r\n|\n|二\n|")]
    [InlineData("", "")]
    public void Lines_end_where_a_reader_expects_it(string text, string lines) => Assert.Equal(lines, Lines(Layout(text, 40)));

    [Theory]
    [InlineData("一二三四五六七八九", "一二三|四五六|七八九")]
    [InlineData("一二三四五，", "一二三|四五，")]
    [InlineData("一二\n三四五六七", "一二\n|三四五|六七")]
    [InlineData("一二三四", "一二三四")]
    public void Centred_lines_are_about_equally_long(string text, string lines)
    {
        var layout = Layout(text, 40);
        layout.Alignment = Alignment.Center;
        Assert.Equal(lines, Lines(layout));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(15)]
    public void Centred_characters_stand_in_a_column_where_only_one_fits(float width)
    {
        var layout = Layout("一二三", width);
        layout.Alignment = Alignment.Center;
        Assert.Equal("一|二|三", Lines(layout));
    }

    [Theory]
    [InlineData("一二三四五", "一二三|四五")]
    [InlineData("一二三四五。", "一二三|四五。")]
    [InlineData("一二三四五六七八九", "一二三四|五六七|八九")]
    [InlineData("一二三四五\n六\n七八九十一", "一二三|四五\n|六\n|七八九|十一")]
    [InlineData("一二三四 五", "一二三|四 五")]
    [InlineData("一二三四👍🏽", "一二三|四👍🏽")]
    [InlineData("一二<b>三四五</b>", "一二<b>三|四五</b>")]
    [InlineData("一二三四五六", "一二三四|五六")]
    // The company would leave a gap, or make the last line higher.
    [InlineData("一Kelvar五", "一Kelvar|五")]
    [InlineData("一二<size=20>三</size>四", "一二<size=20>三</size>|四")]
    public void A_last_character_gets_company_where_that_costs_nothing(string text, string lines)
    {
        var layout = Layout(text, 40);
        layout.RichText = true;
        int count = layout.LineCount;
        layout.AvoidsLoneEnd = true;
        foreach (var alignment in (Alignment[])[Alignment.TopLeft, Alignment.BottomRight])
        {
            layout.Alignment = alignment;
            Assert.Equal(lines, Lines(layout));
            Assert.Equal(count, layout.LineCount);
        }
    }

    [Fact]
    public void A_word_longer_than_a_line_begins_on_its_own_and_is_cut()
    {
        var lines = Lines(Layout("一Donaudampfschifffahrt二", 40)).Split('|');
        Assert.Equal("一", lines[0]);
        Assert.True(lines.Length > 2 && lines[1].StartsWith("Donau"));
    }

    [Theory]
    [InlineData("<b>粗</b><i>斜</i><size=20>大</size><color=#f00>红</color>", "粗斜大红")]
    [InlineData("<B><color=#112233FF>外<b>内</b></color></B>", "外内")]
    [InlineData("<b>没有结束", "<b>没有结束")]
    [InlineData("<b>交<i>错</b>了</i>", "交<i>错了</i>")]
    [InlineData("</b>1 < 2 <u>下</u> <size>大</size> <b=1>x</b>", "</b>1 < 2 <u>下</u> <size>大</size> <b=1>x</b>")]
    [InlineData("<color=blau>蓝</color><size=9999>大</size><size=-1>小</size><>",
        "<color=blau>蓝</color><size=9999>大</size><size=-1>小</size><>")]
    [InlineData("<color=#ff00", "<color=#ff00")]
    public void Only_whole_known_tags_are_hidden(string text, string shown)
    {
        var rich = Layout(text, 1000);
        rich.RichText = true;
        var plain = Layout(shown, 1000);
        Assert.Equal(plain.CharacterCount, rich.CharacterCount);
        Assert.Equal(shown.Length, rich.CharacterCount);
    }

    [Fact]
    public void Tags_change_size_and_line_height()
    {
        var layout = Layout("一<size=30>二</size>\n三", 1000);
        layout.RichText = true;
        Assert.Equal(40, layout.PreferredWidth, 2);
        Assert.Equal(layout.Font.LineHeight(30) + layout.Font.LineHeight(10), layout.PreferredHeight(1000), 2);
    }

    [Fact]
    public void A_box_of_the_preferred_size_changes_no_line()
    {
        var layout = Layout("他说：“The quick brown fox, 3.14!”然后走了。\n第二行也很长很长", 0);
        foreach (float size in (float[])[7, 13.3f, 36, 61])
        {
            layout.Size = size;
            layout.Area = new(0, 0, layout.PreferredWidth, 1);
            Assert.Equal(2, layout.LineCount);
        }
    }

    [Fact]
    public void Best_fit_takes_the_largest_size_at_which_all_words_are_whole()
    {
        var layout = Layout("一二三四五六七八", 80, 60);
        (layout.BestFit, layout.MinSize, layout.MaxSize) = (true, 5, 100);
        Assert.Equal(20, layout.ShownSize);
        Assert.Equal(2, layout.LineCount);
        Assert.Equal(80, layout.CaretArea(layout.LineEnd(0)).Center.X, 0.1);

        layout.Text = "Donaudampfschifffahrt";
        Assert.Equal(1, layout.LineCount);
        layout.MaxSize = 3;
        Assert.Equal(5, layout.ShownSize);
    }

    [Fact]
    public void Lines_that_do_not_fit_are_left_out_but_never_the_first()
    {
        var layout = Layout("一二三四五六", 20, 27);
        layout.Truncate = true;
        Assert.Equal(2, layout.LineCount);
        layout.Area = new(0, 0, 20, 3);
        Assert.Equal(1, layout.LineCount);
        layout.Truncate = false;
        Assert.Equal(3, layout.LineCount);
    }

    [Fact]
    public void A_click_on_each_caret_finds_it_again_in_every_alignment()
    {
        var layout = Layout("中文abc，e\u0301𠀀x 👍🏽第❤️👨‍👩‍👧二行\n\n末 ", 45);
        foreach (var alignment in Enum.GetValues<Alignment>())
        {
            layout.Alignment = alignment;
            for (int index = 0, last = -1; index > last; last = index, index = layout.Next(index))
            {
                var caret = new Caret(index);
                var found = layout.CaretAt(layout.CaretArea(caret).Center);
                Assert.Equal((index, layout.LineOf(caret)), (found.Index, layout.LineOf(found)));
                if (index > 0) Assert.Equal(last, layout.Previous(index));
            }
        }
    }

    [Fact]
    public void The_place_at_a_broken_line_belongs_to_both_lines()
    {
        var layout = Layout("一二三四五六\n七", 40);
        Assert.Equal(new Caret(4, AtLineEnd: true), layout.LineEnd(0));
        Assert.Equal(new Caret(4), layout.LineStart(1));
        Assert.Equal((0, 1), (layout.LineOf(layout.LineEnd(0)), layout.LineOf(layout.LineStart(1))));
        Assert.Equal(40, layout.CaretArea(layout.LineEnd(0)).Center.X, 2);
        Assert.Equal(new Caret(6), layout.LineEnd(1));
        Assert.Equal((new Caret(0), new Caret(8)), (layout.CaretOnLine(-1, 20), layout.CaretOnLine(3, 0)));

        var areas = new List<Rect>();
        layout.AddSelection(2, 5, areas);
        Assert.Equal([new(20, 987, 20, 13), new(0, 974, 10, 13)], areas);
    }

    [Fact]
    [Trait("soak", "text")]
    public void Any_text_keeps_its_letters_whole_and_in_order()
    {
        string[] parts =
        [
            "龙", "，", "“", "”", "（", "……", "——", " ", "  ", "\n", "\r\n", "\t", "word", "3.14",
            "e\u0301", "👨‍👩‍👧", "🇨🇳", "𠀀", "\ud800", "\udc00", "\0",
            "\u200b", "<b>", "</b>", "<size=20>", "</size>", "<color=#fff>", "</color>", "<", ">", "ﷺ", "\u0301",
        ];
        var random = new Random(Soak.Seed);
        var layout = new TextLayout { Size = 10 };
        var queue = TextDrawingTests.NewQueue(1);
        for (int round = Soak.Count(300, 200_000); round > 0; round--)
        {
            layout.Text = string.Concat(Enumerable.Range(0, random.Next(30)).Select(_ => parts[random.Next(parts.Length)]));
            (layout.RichText, layout.Wrap, layout.BestFit) = (random.Next(2) == 0, random.Next(4) > 0, random.Next(4) == 0);
            layout.Area = new(0, 0, random.Next(-5, 100), random.Next(-5, 100));
            var characters = StringInfo.ParseCombiningCharacters(layout.Text).Append(layout.Text.Length).ToHashSet();

            int last = 0;
            for (int line = 0; line < layout.LineCount; line++)
            {
                int start = layout.LineStart(line).Index;
                Assert.True(start >= last && (layout.RichText || characters.Contains(start)), layout.Text);
                Assert.Equal(line, layout.LineOf(layout.LineEnd(line)));
                last = start;
            }
            queue.Reset();
            TextDrawingTests.Draw(queue, layout);
            Assert.All(queue.Vertices.ToArray(), vertex => Assert.True(float.IsFinite(vertex.Position.X + vertex.Position.Y)));
        }
    }
}
