using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

public sealed class CanvasTests : UiWorld
{
    [Theory]
    [InlineData(ScreenMatchMode.MatchWidthOrHeight, 2)]
    [InlineData(ScreenMatchMode.Expand, 1)]
    [InlineData(ScreenMatchMode.Shrink, 2)]
    public void A_canvas_is_scaled_from_its_reference(ScreenMatchMode mode, float expected)
    {
        var canvas = Root.Get<Canvas>()!;
        var scaler = Root.Add<CanvasScaler>();
        (scaler.ReferenceResolution, scaler.ScreenMatchMode) = (new(540, 1920), mode);
        Assert.Equal(expected, canvas.ScaleFactor);
        (scaler.UiScaleMode, scaler.ScaleFactor) = (UiScaleMode.ConstantPixelSize, 3);
        Assert.Equal((3f, new(360, 640)), (canvas.ScaleFactor, Root.Rect!.Size));
    }

    [Fact]
    public void Pictures_follow_the_canvas_in_their_natural_size()
    {
        var image = Add<Image>("image", Root, default);
        image.Sprite = new("sprite", new Texture("texture", 30, 30), new(0, 0, 30, 30)) { Border = new(10) };
        Root.Get<Canvas>()!.ReferencePixelsPerUnit = 200;
        image.SetNativeSize();
        Assert.Equal(new(60), image.RectTransform.Size);
        image.Type = ImageType.Sliced;
        image.RectTransform.Size = new(100);
        Assert.Contains(Draw().Vertices.ToArray(), vertex => vertex.Position.X == 20);
    }

    [Fact]
    public void A_pixel_perfect_canvas_draws_thin_lines_on_whole_pixels()
    {
        Root.Get<Canvas>()!.PixelPerfect = true;
        var line = Add<Image>("line", Root, new(10.3f, 20.4f, 100.2f, 0.4f));
        var queue = new DrawQueue { PixelScale = 0.7f };
        World.Draw(queue);
        var (low, high) = (queue.Vertices[0].Position * 0.7f, queue.Vertices[2].Position * 0.7f);
        Assert.Equal(1, high.Y - low.Y, 0.001);
        foreach (float side in (float[])[low.X, low.Y, high.X]) Assert.Equal(MathF.Round(side), side, 0.001);

        // A nested canvas can move smoothly all the same.
        var nested = line.Object.Add<Canvas>();
        nested.OverridePixelPerfect = true;
        Assert.Equal(10.3f, Draw().Vertices[0].Position.X, 0.001);
    }
}
