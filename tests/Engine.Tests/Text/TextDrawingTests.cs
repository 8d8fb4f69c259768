using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

public class TextDrawingTests
{
    const string Sample = "玩家在夜里拿着手机，深蓝的房间。The quick brown fox, 1,234.";

    internal static DrawQueue NewQueue(float scale) => new() { PixelScale = scale };

    internal static void Draw(DrawQueue queue, TextLayout layout, Matrix4x4? world = null)
    {
        queue.Begin(new View { Projection = Matrix4x4.CreateOrthographicOffCenter(0, Screen.Width, 0, Screen.Height, -1, 1) });
        layout.Draw(queue, world ?? Matrix4x4.Identity, Color.White);
    }

    static TextLayout Layout() => new() { Text = Sample, Area = new(40.3f, 700.7f, 400, 300) };

    static Vector2[] Centers(DrawQueue queue) => queue.Vertices.ToArray().Chunk(4)
        .Select(quad => new Vector2(quad[0].Position.X + quad[2].Position.X, quad[0].Position.Y + quad[2].Position.Y) / 2).ToArray();

    static bool OnWholePixels(DrawQueue queue) => queue.Vertices.ToArray().All(vertex =>
        Vector3.Distance(vertex.Position * queue.PixelScale, Vector3.Round(vertex.Position * queue.PixelScale)) < 0.02f);

    [Fact]
    public void Every_window_shows_the_same_lines_on_whole_pixels()
    {
        var reference = NewQueue(1);
        Draw(reference, Layout());
        foreach (float scale in (float[])[0.2f, 0.5f, 0.648f, 1.37f, 2])
        {
            var queue = NewQueue(scale);
            Draw(queue, Layout());
            Assert.True(OnWholePixels(queue), $"scale {scale}");
            float most = Centers(queue).Zip(Centers(reference), Vector2.Distance).Max();
            Assert.True(most < 2 + 2 / scale, $"scale {scale}: a glyph lies {most} units off");
        }
    }

    [Theory]
    [InlineData("1")]
    [InlineData("j")]
    [InlineData("一\n1")]
    public void Text_aligned_by_its_shape_stands_in_the_middle(string text)
    {
        var queue = NewQueue(1);
        Draw(queue, new() { Text = text, Size = 80, Area = new(100, 100, 200, 300), Alignment = Alignment.Center, AlignByGeometry = true });
        var corners = queue.Vertices.ToArray().Select(vertex => vertex.Position).ToArray();
        var center = (corners.Aggregate(Vector3.Min) + corners.Aggregate(Vector3.Max)) / 2;
        Assert.Equal(200, center.X, 1.5);
        Assert.Equal(250, center.Y, 1.5);
    }

    [Fact]
    public void A_window_that_is_dragged_keeps_its_glyphs_until_it_rests()
    {
        var queue = NewQueue(1);
        var layout = Layout();
        Draw(queue, layout);
        var first = queue.Calls[0].Textures[0]!;
        for (int frame = 0; frame < 20; frame++)
        {
            queue.Reset();
            queue.PixelScale = 1 - frame * 0.01f;
            Draw(queue, layout);
            Assert.Same(first, queue.Calls[0].Textures[0]);
        }
        for (int frame = 0; frame < 8; frame++)
        {
            queue.Reset();
            Draw(queue, layout);
        }
        Assert.True(first.IsDestroyed);
        Assert.False(queue.Calls[0].Textures[0]!.IsDestroyed);
        Assert.True(OnWholePixels(queue));
    }

    [Fact]
    public void A_text_that_grows_gets_sharp_when_it_rests()
    {
        var queue = NewQueue(0.5f);
        var layout = Layout();
        for (int frame = 0; frame < 20; frame++)
        {
            queue.Reset();
            Draw(queue, layout, Matrix4x4.CreateScale(1 + Math.Min(frame, 10) * 0.05f));
            Assert.Equal(frame is 0 or >= 15, OnWholePixels(queue));
        }
    }

    [Fact]
    public void A_text_that_always_changes_its_size_fills_no_memory()
    {
        var queue = NewQueue(1);
        var layout = Layout();
        var textures = new HashSet<Texture>();
        for (int frame = 0; frame < 60; frame++)
        {
            layout.Size = 200 + frame;
            queue.Reset();
            Draw(queue, layout);
            foreach (var call in queue.Calls)
                for (int i = 0; i < Textures.Count; i++)
                    if (call.Textures[i] is { } texture) textures.Add(texture);
            Assert.InRange(textures.Count(texture => !texture.IsDestroyed), 1, 8);
        }
        Assert.True(textures.Count > 10);
    }

    [Fact]
    public void Typing_out_shows_whole_characters_and_moves_none()
    {
        var layout = new TextLayout
        {
            Text = "一<color=#f00>二e\u0301</color> 三",
            RichText = true,
            Area = new(0, 0, 500, 50),
            Alignment = Alignment.Center,
        };
        Assert.Equal(5, layout.CharacterCount);
        var queue = NewQueue(1);
        Draw(queue, layout);
        var all = queue.Vertices.ToArray();
        int[] shown = [0, 1, 2, 4, 4, 5];
        for (int count = 0; count < shown.Length; count++)
        {
            layout.VisibleCharacters = count;
            queue.Reset();
            Draw(queue, layout);
            Assert.Equal(all[..(shown[count] * 4)], queue.Vertices.ToArray());
        }
        Assert.Equal([uint.MaxValue, 0xff0000ff], all.Select(vertex => vertex.Color).Distinct());
    }

    // Also true without an emoji font: the last one is in none.
    [Theory]
    [InlineData("👨‍👩‍👧")]
    [InlineData("👨🏽‍🚀")]
    [InlineData("🇨🇳")]
    [InlineData("❤️")]
    [InlineData("1️⃣")]
    [InlineData("\U0001FAFF")]
    public void An_emoji_is_one_picture(string emoji)
    {
        var layout = new TextLayout { Text = emoji + "字", Area = new(0, 0, 500, 50) };
        var queue = NewQueue(1);
        Draw(queue, layout);
        Assert.Equal((2, 8), (layout.CharacterCount, queue.Vertices.Length));
        Assert.Equal((emoji.Length, 0), (layout.Next(0), layout.Previous(emoji.Length)));
        Assert.Equal(layout.PreferredWidth, Font.Default.Width(layout.Text, layout.Size), 0.01f);
    }

    /// <summary>Other players may send whatever is no text.</summary>
    [Fact]
    public void Odd_sequences_are_drawn_and_stay_short()
    {
        string Repeat(string part) => string.Concat(Enumerable.Repeat(part, 70));
        foreach (string odd in (string[])
            [
                Repeat("👨\u200d"), "👍" + Repeat("🏽"), "👍" + Repeat("\ufe0f"), "👍" + Repeat("\u0301"), "🏴" + Repeat("\U000E0067"),
                Repeat("\u200d"), Repeat("\ufe0f"), Repeat("\u20e3"), "\ud83d", "\udc4d\ud83d", "\ud83d\u200d\ud83d\ufe0f",
                "👍\u200d\udc4d",
            ])
        {
            var layout = new TextLayout { Text = odd + "字", Area = new(0, 0, 500, 50) };
            var queue = NewQueue(1);
            Draw(queue, layout);
            Assert.NotEqual(0, queue.Vertices.Length);
            Assert.InRange(layout.PreferredWidth, 1, 8 * layout.Size);
        }
    }

    [Theory]
    [InlineData("👍", true)]
    [InlineData("❤️", true)]
    [InlineData("❤", false)]
    [InlineData("1", false)]
    [InlineData("\U0001FAFF", false)]
    public void Only_emoji_have_colours_of_their_own(string character, bool hasColor)
    {
        var queue = NewQueue(1);
        Draw(queue, new() { Text = "👍", Area = new(0, 0, 500, 50) });
        bool hasFont = queue.Calls[0].Textures[0]!.Format == TextureFormat.Color;
        Assert.SkipWhen(hasColor && !hasFont, "This system has no emoji font");

        // The font's tables are read while later emoji are shaped.
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        queue.Reset();
        var layout = new TextLayout { Text = "字" + character, Area = new(0, 0, 500, 50), OutlineWidth = 2 };
        queue.Begin(new View { Projection = Matrix4x4.CreateOrthographicOffCenter(0, Screen.Width, 0, Screen.Height, -1, 1) });
        layout.Draw(queue, Matrix4x4.Identity, Color.FromRgba(0x800000ff));
        Assert.Equal(1, queue.Calls.Length);
        Assert.Equal(hasColor ? 0x80ffffff : 0x800000ff, queue.Vertices[^1].Color);
        Assert.Equal(hasColor ? TextureFormat.Color : TextureFormat.Coverage, queue.Calls[0].Textures[queue.Vertices[^1].Slot]!.Format);
    }

    [Fact]
    public void A_page_is_one_draw_call_and_a_steady_frame_allocates_nothing()
    {
        var layouts = Enumerable.Range(0, 20).Select(line => new TextLayout
        {
            Text = string.Concat(Enumerable.Range(0x4e00 + line * 30, 30).Select(code => (char)code)),
            Area = new(0, line * 50, 1080, 50),
            OutlineWidth = 2,
        }).ToArray();
        var queue = NewQueue(1);
        var color = Color.White;
        void Frame()
        {
            queue.Reset();
            queue.Begin(new View { Projection = Matrix4x4.CreateOrthographicOffCenter(0, Screen.Width, 0, Screen.Height, -1, 1) });
            for (int i = 0; i < layouts.Length; i++)
            {
                // What a screen does in each frame: hand everything over again, scroll and fade.
                layouts[i].Text = layouts[i].Text;
                layouts[i].Area = new(0, layouts[i].Area.Y + 0.3f, 1080, 50);
                layouts[i].Draw(queue, Matrix4x4.Identity, color);
            }
            color = color.WithAlpha(color.A * 0.99f);
        }
        Assert.Equal(0, Allocated.By(() =>
        {
            for (int i = 0; i < 20; i++) Frame();
        }));
        Assert.Equal(1, queue.Calls.Length);
        Assert.Equal(20 * 30 * 2 * 4, queue.Vertices.Length);
    }
}
