/*
 * Draws a tile map in the offscreen window at odd sizes and judges the pixels, because a fault at
 * a tile's border depends on where that border falls between pixels. Both tests make sprites with
 * Tile, hand them to AddMapAndCamera and then, for each size, shift the camera by a fraction of a
 * unit, call Draw and read the picture through Rows. The window comes from a fixture shared with
 * other test classes, so Dispose has to return it at the size it started with.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;

namespace Kelvarin.Tests;

[Collection(WindowTests.Name)]
public class TileSeamTests(WindowFixture fixture) : IDisposable
{
    /// <summary>A window without a display can't grow beyond the size that it was made with.</summary>
    static readonly (int Width, int Height)[] OddSizes = [(269, 479), (233, 415), (197, 411), (261, 337)];

    readonly World _world = new(new ManualTime());

    public void Dispose()
    {
        _world.Dispose();
        // The fixture made its window with this size; the empty frame follows the resize here just
        // as it does in Draw.
        fixture.Window.Resize(Screen.Width / 4, Screen.Height / 4);
        fixture.Draw(_ => { });
    }

    /// <summary>A square sprite in the atlas that is one world unit wide.</summary>
    Sprite Tile(int size, Func<int, int, Color> paint)
    {
        var texture = new Texture("tile", size, size);
        // Pixel i is column i % size of row i / size and takes four bytes: at size 8, i = 10 is
        // column 2 of row 1, written at byte 40.
        for (int i = 0; i < size * size; i++) BitConverter.TryWriteBytes(texture.Pixels.AsSpan(i * 4), paint(i % size, i / size).Rgba);
        return _world.Part<Pictures>().ToSprite(texture, SpriteShape.Plain with { Unit = size });
    }

    Camera AddMapAndCamera(params Tile[] legend)
    {
        // Each row starts one letter later than the row before: three letters give abca, bcab,
        // cabc, so different tiles meet on all four sides.
        string Row(int y) => string.Concat(Enumerable.Range(y, 61).Select(x => legend[x % legend.Length].Letter));
        var map = new SceneObject("map") { Transform = { Position = new(0.137f, -0.291f, 5) } };
        map.Add(new Tilemap { Legend = legend, Rows = string.Join('\n', Enumerable.Range(0, 61).Select(Row)) });
        map.Add<TilemapRenderer>();
        return (Camera)new SceneObject("camera").Add(new Camera { Orthographic = true, BackgroundColor = new(1, 0, 1) });
    }

    Screenshot Draw((int Width, int Height) size)
    {
        fixture.Window.Resize(size.Width, size.Height);
        // An empty frame passes between the resize and the world's step, so the step and the
        // captured picture both come after a frame at the new size.
        fixture.Draw(_ => { });
        _world.NextFrame();
        var picture = fixture.Draw(_world.Draw);
        Assert.Equal(size, (picture.Width, picture.Height));
        return picture;
    }

    /// <summary>The pixels of a part of the screen, without its outermost ones, row by row.</summary>
    static List<Color[]> Rows(Screenshot picture, Rect share)
    {
        // Logical y runs upwards and window y downwards, so the share's top edge gives the
        // smallest row. One pixel in from each side makes the size two smaller.
        var min = Screen.ToWindow(new Vector2(share.X, share.YMax) * Screen.Area.Size) + Vector2.One;
        var size = share.Size * Screen.Pixels.Size - new Vector2(2);
        return [.. Enumerable.Range(
            (int)min.Y, (int)size.Y).Select(y => Enumerable.Range((int)min.X, (int)size.X).Select(x => picture[x, y]).ToArray())];
    }

    [Fact]
    public void Tiles_leave_no_gap_overlap_or_bleeding_edge_at_odd_window_sizes_zooms_and_angles()
    {
        // Half clear over magenta, between red neighbours in the atlas: a gap, an overlap and a bleeding edge all change the colour.
        Sprite Green(int size)
        {
            // This sprite is dropped; the call is only there to put red pixels into the atlas
            // ahead of the green tile.
            Tile(size, (_, _) => new(1, 0, 0));
            return Tile(size, (_, _) => new(0, 1, 0));
        }

        // One tile is plain, one turned and one mirrored, and their pixel sizes differ while each
        // still spans one unit.
        var camera = AddMapAndCamera(
            new Tile { Letter = "a", Sprite = Green(120), Color = new(1, 1, 1, 0.5f) },
            new Tile { Letter = "b", Sprite = Green(37), Color = new(1, 1, 1, 0.5f), Rotation = 90 },
            new Tile { Letter = "c", Sprite = Green(240), Color = new(1, 1, 1, 0.5f), Scale = new(-1, 1) });
        foreach (var size in OddSizes)
        {
            foreach (var (zoom, angle) in (ReadOnlySpan<(float, float)>)[(1.3f, 0), (8, 0), (7.77f, 13), (19.1f, 0)])
            {
                (camera.OrthographicSize, camera.Transform.LocalAngles) = (zoom, new(0, 0, angle));
                camera.Transform.Position += new Vector3(0.0137f, 0.0291f, 0);
                // Half green over magenta is (0.5, 0.5, 0.5). A gap leaves green at 0, an overlap
                // raises it to 0.75, and red from a neighbour lifts the red share.
                var colors = Rows(Draw(size), camera.Rect).SelectMany(row => row).Distinct().ToList();
                Assert.True(colors.TrueForAll(color => Math.Abs(color.G - 0.5f) < 0.01f && Math.Abs(color.R - 0.5f) < 0.01f),
                    $"{size} at zoom {zoom}: {string.Join(", ", colors.Take(6))}");
            }
        }
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void A_pixel_perfect_camera_gives_every_pixel_of_the_art_the_same_width(bool upscales, bool crops)
    {
        // Stripes one art pixel wide; the even width of 8 lets them go on alternating across tile
        // borders.
        var stripes = Tile(8, (x, _) => x % 2 == 0 ? Color.White : Color.Black);
        stripes.Texture.Filter = TextureFilter.Sharp;
        var camera = AddMapAndCamera(new Tile { Letter = "a", Sprite = stripes });
        var pixels = camera.Object.Add<PixelPerfectCamera>();
        (pixels.AssetsPPU, pixels.RefResolutionX, pixels.RefResolutionY) = (8, 60, 100);
        (pixels.UpscaleRT, pixels.PixelSnapping, pixels.CropFrameX, pixels.CropFrameY) = (upscales, !upscales, crops, crops);
        foreach (var size in OddSizes)
        {
            camera.Transform.Position += new Vector3(0.037f, 0.05f, 0);
            var picture = Draw(size);
            var row = Rows(picture, camera.Rect)[20];
            // An edge is a column whose colour differs from the one to its left, so the distance
            // between two edges is the width of one art pixel on the screen.
            int[] edges = [.. Enumerable.Range(1, row.Length - 1).Where(x => row[x] != row[x - 1])];
            Assert.Equal((int)(Screen.Pixels.Width / 60), pixels.PixelRatio);
            Assert.Equal([pixels.PixelRatio], edges.Zip(edges.Skip(1), (left, right) => right - left).Distinct());
            // A cropped frame shows 60 art pixels and so 59 edges between them; without cropping
            // the odd sizes have room for more.
            Assert.True(crops ? edges.Length == 59 : edges.Length > 59, $"{edges.Length} edges");
        }
    }
}
