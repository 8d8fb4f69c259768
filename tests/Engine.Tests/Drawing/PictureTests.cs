using Kelvarin.Data;
using Kelvarin.Engine;
using SkiaSharp;

namespace Kelvarin.Tests;

public sealed class PictureTests : IDisposable
{
    readonly World _world = new(new ManualTime());

    public void Dispose() => _world.Dispose();

    static byte[] File(int width, int height, SKEncodedImageFormat format)
    {
        using var bitmap = new SKBitmap(width, height);
        bitmap.Erase(new SKColor(255, 0, 0, 128));
        return bitmap.Encode(format, 100).ToArray();
    }

    [Theory]
    [InlineData(SKEncodedImageFormat.Png)]
    [InlineData(SKEncodedImageFormat.Webp)]
    [InlineData(SKEncodedImageFormat.Jpeg)]
    public void Pictures_are_read_with_alpha_multiplied_in(SKEncodedImageFormat format)
    {
        var texture = Pictures.Read("test", File(30, 20, format));
        Assert.Equal((30, 20), (texture.Width, texture.Height));
        Assert.InRange(texture.Pixels[0], 126, 130);
        Assert.Equal(format == SKEncodedImageFormat.Jpeg ? 255 : 128, texture.Pixels[3]);
    }

    [Fact]
    public void Preloads_take_one_frame_each_and_skip_what_is_gone_or_uploaded()
    {
        var pictures = _world.Part<Pictures>();
        var textures = Enumerable.Range(0, 4).Select(i => Pictures.Read($"{i}", File(600, 8, SKEncodedImageFormat.Png))).ToList();
        foreach (var texture in textures)
        {
            _ = texture.Pixels;
            pictures.Preload(pictures.ToSprite(texture, SpriteShape.Plain));
        }
        textures[1].Dispose();
        textures[2].Device = new();

        DrawQueue queue = new();
        foreach (var expected in (Texture?[])[textures[0], textures[3], null])
        {
            queue.Reset();
            _world.Draw(queue);
            Assert.Same(expected, queue.Preload);
        }
    }

    [Fact]
    public void Pixels_of_a_file_are_read_again_after_the_renderer_took_them()
    {
        var texture = Pictures.Read("test", File(30, 20, SKEncodedImageFormat.Png));
        byte[] first = texture.Pixels;
        texture.ChangesTaken();
        Assert.NotSame(first, texture.Pixels);
        Assert.Equal(first, texture.Pixels);

        texture.Pixels[0] = 7;
        texture.Changed(0, 1);
        texture.ChangesTaken();
        Assert.Equal(7, texture.Pixels[0]);
    }

    [Fact]
    public void A_sprite_has_its_pixels_at_the_end_of_the_frame()
    {
        var pictures = _world.Part<Pictures>();
        var read = new Texture[3];
        // As the main thread of the game: others read the pixels.
        var thread = new Thread(() =>
        {
            for (int i = 0; i < read.Length; i++) read[i] = Pictures.Read("test", File(400, 400, SKEncodedImageFormat.Png));
        });
        thread.Start();
        thread.Join();
        var sprites = read.Select(picture => pictures.ToSprite(picture, SpriteShape.Plain)).ToArray();
        sprites[1].Dispose();
        _world.NextFrame();
        Assert.InRange(sprites[0].AlphaAt(new(0.5f)), 0.49f, 0.51f);
        Assert.InRange(sprites[2].AlphaAt(new(0.5f)), 0.49f, 0.51f);
    }

    [Fact]
    public void What_is_no_picture_shows_a_square_and_is_told()
    {
        var told = new List<string>();
        void Listen(LogEntry entry) => told.Add(entry.Message);
        Log.MessageLogged += Listen;
        byte[] good = File(300, 300, SKEncodedImageFormat.Png);
        // A BMP whose pixels begin four gigabytes after its start.
        byte[] endless = [.. Convert.FromHexString("424D0000000000000000360000FF280000000100000001000000010018"), .. new byte[25]];
        foreach (byte[] file in new byte[][] { [], [1, 2, 3], [.. good[..^60]], "<svg/>"u8.ToArray(), endless })
            Assert.True(Pictures.Read("broken", file).Pixels[3] == 255);
        Log.MessageLogged -= Listen;
        Assert.Equal(5, told.Count(line => line.Contains("\"broken\"")));
    }

    [Fact]
    public void Small_sprites_share_a_texture_and_give_their_room_back()
    {
        var pictures = _world.Part<Pictures>();
        Sprite Load(int size) => pictures.ToSprite(Pictures.Read("test", File(size, size, SKEncodedImageFormat.Png)), SpriteShape.Plain);
        var first = Load(100);
        var large = Load(900);
        Assert.NotEqual(first.Texture, large.Texture);

        // Many times what fits, but never more than a few at once.
        var random = new Random(7);
        var shown = new List<Sprite>();
        for (int i = 0; i < 2000; i++)
        {
            shown.Add(Load(random.Next(20, 200)));
            Assert.Equal(first.Texture, shown[^1].Texture);
            Assert.All(shown.SkipLast(1), other => Assert.True(other.Area.Intersect(shown[^1].Area) is { Width: 0 } or { Height: 0 }));
            if (shown.Count < 20) continue;
            int gone = random.Next(shown.Count);
            shown[gone].Dispose();
            shown.RemoveAt(gone);
        }
        foreach (var sprite in shown) sprite.Dispose();
        Assert.Equal(first.Texture, Load(500).Texture);
        large.Dispose();
        Assert.True(large.Texture.IsDestroyed);
        Assert.False(first.Texture.IsDestroyed);
    }
}
