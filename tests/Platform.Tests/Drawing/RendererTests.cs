using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;
using static Kelvarin.Tests.TestPictures;
using static SDL.SDL3;

namespace Kelvarin.Tests;

[Collection(WindowTests.Name)]
public class RendererTests(WindowFixture fixture)
{
    [Fact]
    public void Clips_and_masks_limit_what_is_drawn_and_nest()
    {
        var picture = fixture.Draw(queue =>
        {
            queue.Begin(View.OfScreen);
            queue.PushClip(new Rect(0, 0, 600, 600));
            queue.PushClip(new Rect(400, 400, 600, 600));
            queue.Quad(null, Screen.Area, default, Red.Rgba);
            queue.PopClip();
            queue.Quad(null, new Rect(0, 0, 100, 1900), default, Green.Rgba);
            queue.PopClip();

            // The mask is a ring: its clear middle lets nothing through.
            var ring = Whole(Picture("www", "w.w", "www"));
            void Ring() => queue.Simple(ring, new Rect(0, 1000, 900, 900), White, Matrix4x4.Identity);
            void Half() => queue.Quad(null, new Rect(0, 1000, 450, 900), default, White);
            queue.BeginMask();
            Ring();
            queue.UseMask();
            queue.Quad(null, new Rect(0, 1000, 1000, 900), default, Blue.Rgba);
            queue.BeginMask();
            Half();
            queue.UseMask();
            queue.Quad(null, new Rect(0, 1000, 1000, 900), default, Green.Rgba);
            queue.EndMask();
            Half();
            queue.DropMask();
            queue.EndMask();
            Ring();
            queue.DropMask();
            queue.Quad(null, new Rect(950, 1850, 100, 50), default, Red.Rgba);
        });

        Assert.Equal("r.g..", At(picture, new(500, 500), new(500, 300), new(50, 500), new(50, 700), new(700, 500)));
        Assert.Equal("gb..r", At(picture, new(100, 1100), new(800, 1100), new(450, 1450), new(950, 1100), new(1000, 1875)));
    }

    [Fact]
    public void Sprites_are_sliced_tiled_and_tinted()
    {
        var picture = fixture.Draw(queue =>
        {
            queue.Begin(View.OfScreen);
            // Corners red, edges green, middle white; each pixel is 100 units.
            var frame = Whole(Picture("rgr", "gwg", "rgr"), new Vector4(100), 0.01f);
            queue.Sliced(frame, new Rect(0, 0, 1000, 500), White, Matrix4x4.Identity);
            queue.Sliced(frame, new Rect(0, 600, 1000, 500), White, Matrix4x4.Identity, center: false);
            // Too small for its borders: they share the room.
            queue.Sliced(frame, new Rect(0, 1200, 100, 100), White, Matrix4x4.Identity);
            var tile = Whole(Picture("rb"), default, 0.01f);
            queue.Tiled(tile, new Rect(200, 1200, 500, 100), White, Matrix4x4.Identity);
            // A middle of one pixel, stretched a thousand times, is even up to its edges.
            var soft = Picture("...", ".w.", "...");
            soft.Filter = TextureFilter.Smooth;
            queue.Sliced(Whole(soft, new Vector4(1)), new Rect(0, 1600, 1000, 200), White, Matrix4x4.Identity);
            queue.Simple(Whole(Picture("w")), new Rect(0, 0, 100, 100), (Blue with { A = 1 }).Rgba,
                Matrix4x4.CreateTranslation(200, 1400, 0));
        });

        Assert.Equal("rgrgwr", At(picture, new(50, 50), new(500, 50), new(950, 50), new(50, 250), new(850, 150), new(950, 450)));
        Assert.Equal("rg.", At(picture, new(50, 650), new(500, 650), new(500, 850)));
        Assert.Equal("rr", At(picture, new(25, 1225), new(75, 1275)));
        Assert.Equal("rbrbr.", At(picture, new(250, 1250), new(350, 1250), new(450, 1250), new(550, 1250), new(650, 1250), new(750, 1250)));
        Assert.Equal(".b", At(picture, new(50, 1450), new(250, 1450)));
        var edge = Screen.ToWindow(new(10, 1610));
        Assert.True(picture[(int)edge.X, (int)edge.Y].R > 0.95f);
    }

    // Eight points of the filled square, clockwise from the top.
    [Theory]
    [InlineData(FillMethod.Horizontal, 0, 0.5f, true, "....wwww")]
    [InlineData(FillMethod.Horizontal, 1, 0.5f, true, "wwww....")]
    [InlineData(FillMethod.Vertical, 1, 0.5f, true, "ww....ww")]
    [InlineData(FillMethod.Radial90, 0, 0.5f, true, "w....www")]
    [InlineData(FillMethod.Radial90, 2, 0.5f, false, "w....www")]
    [InlineData(FillMethod.Radial180, 0, 0.5f, true, "....wwww")]
    [InlineData(FillMethod.Radial180, 1, 0.5f, false, "..wwww..")]
    [InlineData(FillMethod.Radial360, 2, 0.25f, true, "ww......")]
    [InlineData(FillMethod.Radial360, 3, 0.75f, false, "ww..wwww")]
    [InlineData(FillMethod.Radial360, 0, 0, true, "........")]
    [InlineData(FillMethod.Radial360, 0, 1.5f, true, "wwwwwwww")]
    [InlineData(FillMethod.Radial360, 0, float.NaN, true, "........")]
    public void Fills_show_their_share(FillMethod method, int origin, float amount, bool clockwise, string expected)
    {
        var picture = fixture.Draw(queue =>
        {
            queue.Begin(View.OfScreen);
            queue.Filled(null, new Rect(0, 0, 900, 900), new Fill(method, origin, amount, clockwise), White, Matrix4x4.Identity);
        });

        Assert.Equal(expected, At(picture, new(600, 800), new(800, 600), new(800, 300), new(600, 100),
            new(300, 100), new(100, 300), new(100, 600), new(300, 800)));
    }

    [Fact]
    public void Things_that_are_gone_draw_nothing_and_free_the_device()
    {
        var texture = Picture("r");
        var other = Picture("g");
        var sprite = Whole(texture);
        void Frame(DrawQueue queue)
        {
            queue.Begin(View.OfScreen);
            queue.Simple(sprite, new Rect(0, 0, 500, 500), White, Matrix4x4.Identity);
            queue.Quad(texture, new Rect(500, 0, 500, 500), new Rect(0, 0, 1, 1), White);
            queue.Quad(other, new Rect(0, 500, 500, 500), new Rect(0, 0, 1, 1), White);
        }
        Assert.Equal("rrg", At(fixture.Draw(Frame), new(250, 250), new(750, 250), new(250, 750)));

        texture.Dispose();
        Assert.Equal("..g", At(fixture.Draw(Frame), new(250, 250), new(750, 250), new(250, 750)));
        Assert.Null(texture.Device);
    }

    [Fact]
    public void A_texture_shows_the_areas_that_changed()
    {
        var texture = Picture("rr", "rr");
        void Frame(DrawQueue queue)
        {
            queue.Begin(View.OfScreen);
            queue.Quad(texture, new Rect(0, 0, 1000, 1000), new Rect(0, 0, 1, 1), White);
        }
        fixture.Draw(Frame);
        BitConverter.TryWriteBytes(texture.Pixels.AsSpan(8), Blue.Rgba);
        texture.Changed(1, 2);
        Assert.Equal("rrbr", Corners());
        BitConverter.TryWriteBytes(texture.Pixels.AsSpan(0), Blue.Rgba);
        texture.Changed(new Rect(0, 0, 1, 1));
        BitConverter.TryWriteBytes(texture.Pixels.AsSpan(4), Green.Rgba);
        BitConverter.TryWriteBytes(texture.Pixels.AsSpan(12), Green.Rgba);
        texture.Changed(new Rect(1, 0, 1, 2));
        Assert.Equal("bgbg", Corners());

        string Corners() => At(fixture.Draw(Frame), new(250, 750), new(750, 750), new(250, 250), new(750, 250));
    }

    [Theory]
    [InlineData(TextureFilter.Shrinkable), InlineData(TextureFilter.Mipmapped)]
    public void Changed_areas_reach_the_mipmaps(TextureFilter filter)
    {
        // Odd sizes and places, where rounding could miss a pixel.
        const int width = 253, height = 187;
        var changed = new Texture("changed", width, height) { Filter = filter };
        Small(changed);
        var random = new Random(1);
        foreach (var area in (Rect[])[new(3, 5, 17, 9), new(241, 178, 12, 9), new(0, 101, width, 1), new(9, 11, 30, 90)])
        {
            for (int y = (int)area.Y; y < area.YMax; y++)
                random.NextBytes(changed.Pixels.AsSpan((y * width + (int)area.X) * 4, (int)area.Width * 4));
            changed.Changed(area);
        }
        Assert.Equal(Small(new Texture("new", width, height) { Filter = filter, Pixels = changed.Pixels }), Small(changed));

        byte[] Small(Texture texture) => fixture.Draw(queue =>
        {
            queue.Begin(View.OfScreen);
            for (int size = 1; size <= 8; size *= 2)
                queue.Quad(texture, new Rect(0, size * 200, width * 2 / size, height * 2 / size), new Rect(0, 0, 1, 1), White);
        }).Pixels;
    }

    [Fact]
    public void A_picture_drawn_much_smaller_mixes_all_its_pixels_and_no_neighbours()
    {
        // Every fourth column is white: without smaller copies it would come out white or black.
        var stripes = new Texture("stripes", 256, 256) { Filter = TextureFilter.Shrinkable };
        for (int i = 0; i < 256 * 256; i++) BitConverter.TryWriteBytes(stripes.Pixels.AsSpan(i * 4), i % 4 == 0 ? White : Black.Rgba);
        using var world = new World(new ManualTime());
        var pictures = world.Part<Pictures>();
        pictures.ToSprite(Picture("rrrr"), SpriteShape.Plain);
        var smooth = new Texture("smooth", 256, 256, stripes.Format) { Pixels = stripes.Pixels };
        var sprite = pictures.ToSprite(smooth, SpriteShape.Plain);
        var picture = fixture.Draw(queue =>
        {
            queue.Begin(View.OfScreen);
            queue.Simple(sprite, new Rect(0, 0, 256, 256), White, Matrix4x4.Identity);
            queue.Quad(stripes, new Rect(0, 512, 256, 256), new Rect(0, 0, 1, 1), White);
        });

        foreach (int y in new[] { 10, 250, 520, 760 })
            for (int x = 2; x < 256; x += 20)
            {
                var at = Screen.ToWindow(new(x, y));
                var color = picture[(int)at.X, (int)at.Y];
                Assert.True(color is { R: > 0.2f and < 0.3f, G: > 0.2f and < 0.3f }, $"{color} at {x}, {y}");
            }
    }

    [Fact]
    public void A_render_texture_shows_what_was_drawn_into_it_upright()
    {
        using var target = new RenderTexture("test", 100, 100);
        using var huge = new RenderTexture("huge", 100_000, 10);
        var picture = fixture.Draw(queue =>
        {
            // Nothing of it may land in the window.
            queue.Begin(View.OfArea(new Rect(0, 0, 10, 10), huge) with { Clear = Blue });
            queue.PushClip(default);
            queue.Begin(View.OfArea(new Rect(0, 0, 10, 10), target) with { Clear = Green });
            queue.PushClip(new Rect(0, 0, 10, 4));
            queue.Quad(null, new Rect(0, 0, 5, 5), default, Red.Rgba);
            queue.PopClip();
            queue.Begin(View.OfScreen);
            queue.Quad(target, new Rect(0, 0, 1000, 1000), new Rect(0, 0, 1, 1), White);
        });

        Assert.Equal("rggg.", At(picture, new(250, 250), new(250, 450), new(250, 750), new(750, 250), new(500, 1500)));
        Assert.Contains(fixture.Told, line => line.Contains("\"huge\""));
    }

    [Fact]
    public void Solid_things_hide_each_other_by_distance_and_quads_stand_among_them()
    {
        MeshVertex[] corners =
        [
            new(new(-1, -1, 0), -Vector3.UnitZ, new(0, 1), White), new(new(-1, 1, 0), -Vector3.UnitZ, new(0, 0), White),
            new(new(1, 1, 0), -Vector3.UnitZ, new(1, 0), White), new(new(1, -1, 0), -Vector3.UnitZ, new(1, 1), White),
        ];
        using var square = new Mesh("square", corners, [0, 1, 2, 0, 2, 3]);
        var red = new Material("red", "unlit");
        red.Set("_Color", Red);
        var picture = fixture.Draw(queue =>
        {
            // Depth grows with z, so the later, farther one stays behind.
            queue.Begin(View.OfScreen with { Projection = Matrix4x4.CreateScale(1, 1, 0.1f), UsesDepth = true, ClearDepth = true });
            queue.Add(square, red, Matrix4x4.CreateScale(0.5f));
            queue.Add(square, new Material("blue", "unlit"), Matrix4x4.CreateTranslation(0.5f, 0.5f, 1), Blue.Rgba);
            var quad = queue.Quads(null, null, 1);
            Vector2[] at = [new(-1, -1), new(-1, 0), new(0, 0), new(0, -1)];
            for (int i = 0; i < 4; i++) (quad[i].Position, quad[i].Color) = (new Vector3(at[i], 0.5f), Green.Rgba);
        });

        Assert.Equal("rbg", At(picture, new(640, 1060), new(900, 1600), new(100, 100)));
        Assert.Equal('r', Letter(picture[picture.Width * 3 / 8, picture.Height * 5 / 8]));
    }

    [Fact]
    public void A_camera_shows_lit_things_with_sprites_between_them()
    {
        using var world = new World(new ManualTime());
        T Add<T>(Vector3 place, Vector3 angles = default) where T : Component, new()
        {
            var thing = new SceneObject(typeof(T).Name);
            (thing.Transform.LocalPosition, thing.Transform.LocalAngles) = (place, angles);
            return thing.Add<T>();
        }

        var camera = Add<Camera>(new(0, 3, -8), new(20, 0, 0));
        camera.BackgroundColor = Color.Parse("#12172E");
        Add<Light>(default, new(50, -30, 0)).Intensity = 0.8f;
        var lamp = Add<Light>(new(2.5f, 1.5f, -2));
        (lamp.Type, lamp.Color, lamp.Range, lamp.Intensity) = (LightType.Lamp, Color.Parse("#FFB454"), 6, 2);
        using var box = Box();
        var floor = Add<MeshRenderer>(new(0, -1.5f, 0));
        (floor.Mesh, floor.Color, floor.Transform.LocalScale) = (box, Color.Parse("#3A4580"), new(8, 1, 8));
        var front = Add<MeshRenderer>(new(-1, 0, -1), new(0, 30, 0));
        (front.Mesh, front.Color) = (box, Color.Parse("#FF6B5B"));
        var sprite = Add<SpriteRenderer>(new(0, 0.5f, 0.5f));
        (sprite.Sprite, sprite.Color, sprite.Transform.LocalScale) = (Whole(Picture("w")), Color.Parse("#3DD6A5"), new(3));
        var back = Add<MeshRenderer>(new(1, 0, 2), new(0, 10, 0));
        (back.Mesh, back.Color) = (box, Color.Parse("#5CB8FF"));
        var picture = fixture.Draw(world.Draw);

        Color Seen(Vector3 place)
        {
            var at = Screen.ToWindow(new(camera.ToScreen(place).X, camera.ToScreen(place).Y));
            return picture[(int)at.X, (int)at.Y];
        }
        Assert.Equal('r', Letter(Seen(front.Transform.Position)));
        Assert.True(Seen(new(1.2f, 0.3f, 0.5f)) is { G: > 0.8f, R: < 0.3f }, "The sprite hides what is behind it");
        Assert.True(Seen(new(2, -1, -2)).R > Seen(new(-2, -1, -2)).R * 1.3f, "The lamp shines on the right");
    }

    [Fact]
    public void Fog_hides_what_is_far_and_light_maps_colour_what_they_cover()
    {
        using var world = new World(new ManualTime());
        using var box = Box();
        var camera = new SceneObject("camera").Add<Camera>();
        (camera.Orthographic, camera.OrthographicSize) = (true, 5);
        MeshRenderer Add(float x, float distance)
        {
            var made = new SceneObject("box").Add<MeshRenderer>();
            (made.Mesh, made.Transform.Position) = (box, new(x, 0, distance));
            return made;
        }
        var (near, mapped, far) = (Add(-2, 5), Add(0, 5), Add(2, 50));
        mapped.SetLightMap(Picture("rg"), new(0.5f, 1, 0.5f, 0));
        world.Part<Cameras>().Fog = new FogData { FogMode = FogMode.Linear, FogColor = Blue, FogStartDistance = 10, FogEndDistance = 40 };
        string Seen(Screenshot picture) =>
            At(picture, [.. new[] { near, mapped, far }
                .Select(thing => camera.ToScreen(thing.Transform.Position))
                .Select(at => new Vector2(at.X, at.Y))]);
        Assert.Equal("wgb", Seen(fixture.Draw(world.Draw)));
        world.Part<Cameras>().Fog = null;
        Assert.Equal("wgw", Seen(fixture.Draw(world.Draw)));
    }

    static Mesh Box() => MeshShapes.Cube().ToMesh("box");

    [Fact]
    public void A_shader_that_fails_is_named_and_replaced_and_properties_have_defaults()
    {
        ShaderSource.Register("wrong", "vec4 paint() { return nonsense; }");
        ShaderSource.Register(
            "half",
            "uniform float _Part = 0.5; uniform vec4 _Color = vec4(0, 1, 0, 1);\nvec4 paint() { return uv.x < _Part ? _Color : vec4(0); }");
        var changed = new Material("changed", "half");
        changed.Set("_Part", 1);
        changed.Set("_Color", Blue);
        var picture = fixture.Draw(queue =>
        {
            queue.Begin(View.OfScreen);
            queue.Quad(null, new Rect(0, 0, 500, 500), default, Red.Rgba, new Material("a", "wrong"));
            queue.Quad(null, new Rect(500, 0, 500, 500), default, Red.Rgba, new Material("b", "missing"));
            queue.Quad(null, new Rect(0, 500, 500, 500), new Rect(0, 0, 1, 1), Red.Rgba, changed);
            queue.Quad(null, new Rect(500, 500, 500, 500), new Rect(0, 0, 1, 1), Red.Rgba, new Material("c", "half"));
        });

        Assert.Equal("rrbg.", At(picture, new(250, 250), new(750, 250), new(400, 750), new(600, 750), new(900, 750)));
        Assert.Contains(fixture.Told, line => line.Contains("\"wrong\"") && line.Contains("nonsense"));
        Assert.Contains(fixture.Told, line => line.Contains("\"missing\""));
    }

    [Fact]
    public void A_small_window_shows_the_whole_screen_between_bars()
    {
        var (width, height) = (Screen.Width / 4, Screen.Height / 4);
        try
        {
            Resize(200, 200);
            var picture = fixture.Draw(queue =>
            {
                queue.Begin(View.OfScreen);
                queue.Quad(null, new Rect(-5000, -5000, 10000, 10000), default, Red.Rgba);
                queue.Quad(null, new Rect(980, 1820, 100, 100), default, Green.Rgba);
            });
            Assert.Equal((200, 200), (picture.Width, picture.Height));
            Assert.Equal("..rrg.", string.Concat(new[] { 0, 42, 45, 140, 154, 158 }.Select(x => Letter(picture[x, x == 154 ? 2 : 100]))));
            Assert.Equal(new Vector2(540, 960), Screen.FromWindow(new Vector2(43 + 56.25f, 100)));
        }
        finally
        {
            Resize(width, height);
        }
    }

    [Fact]
    public void What_lies_on_whole_pixels_stays_sharp_in_a_window_of_any_size()
    {
        var (width, height) = (Screen.Width / 4, Screen.Height / 4);
        var columns = Picture("rbrbrbrb");
        columns.Filter = TextureFilter.Smooth;
        try
        {
            Resize(251, 403);
            float pixel = 1 / Screen.Scale;
            var picture = fixture.Draw(queue =>
            {
                queue.Begin(View.OfScreen);
                for (int i = 0; i < 28; i++)
                    queue.Quad(columns, new Rect(i * 8 * pixel, i * 14 * pixel, 8 * pixel, pixel), new Rect(0, 0, 1, 1), White);
            });
            for (int i = 0; i < 28 * 8; i++)
            {
                var color = picture[(int)Screen.Pixels.X + i, 402 - i / 8 * 14];
                Assert.True(color == (i % 2 == 0 ? Red : Blue), $"{color} in column {i}");
            }
        }
        finally
        {
            Resize(width, height);
        }
    }

    [Fact]
    public void The_loop_makes_no_more_than_60_frames_a_second()
    {
        int frames = 0;
        using var window = new GameWindow(100, 100);
        // Started before the loop, and the first frame isn't counted: a late frame on a busy machine can't shorten the time.
        var clock = System.Diagnostics.Stopwatch.StartNew();
        window.Run(_ =>
        {
            if (++frames == 32) window.Close();
        });
        Assert.True(clock.Elapsed.TotalSeconds > 0.49, $"30 frames took {clock.Elapsed}");
    }

    unsafe void Resize(int width, int height)
    {
        SDL_SetWindowSize(fixture.Window.Handle, width, height);
        SDL_SyncWindow(fixture.Window.Handle);
        fixture.Draw(_ => { });
    }
}
