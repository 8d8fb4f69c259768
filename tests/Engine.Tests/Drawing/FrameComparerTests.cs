using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Tests;

public sealed class FrameComparerTests
{
    readonly FrameComparer _comparer = new();
    readonly DrawQueue _queue = new();
    readonly Texture _picture = new("picture", 4, 4), _detail = new("detail", 4, 4);
    readonly Material _material = new("glow", "additive");
    readonly Lighting _lighting = new() { Fog = new() };
    Rect _area = new(0, 0, 10, 10), _clip = new(0, 0, 5, 5);
    RenderTexture? _target;

    bool NextFrameIsDrawn()
    {
        _queue.Reset();
        _queue.Begin(View.OfScreen with { Lighting = _lighting, Target = _target });
        _queue.PushClip(_clip);
        _queue.Quad(_picture, _area, new(0, 0, 1, 1), uint.MaxValue, _material);
        return _comparer.NeedsDrawing(_queue);
    }

    [Fact]
    public void Every_kind_of_change_is_drawn_and_then_the_screen_rests_again()
    {
        Action[] changes =
        [
            () => _material.Set("_Detail", _detail),
            () => _area = _area with { X = 1 },
            () => _clip = _clip with { X = 1 },
            () => _picture.Changed(0, 1),
            () => _picture.Filter = TextureFilter.Sharp,
            () => _detail.Changed(0, 1),
            () => _material.Set(Material.MainColor, Color.Black),
            () => _lighting.Sun = new(1),
            () => _lighting.Lamps.Add(default),
            () => _lighting.Fog!.FogDensity = 1,
            _picture.Dispose,
            _comparer.Invalidate,
        ];
        Assert.All(changes, change =>
        {
            change();
            Assert.True(NextFrameIsDrawn());
            NextFrameIsDrawn();
            Assert.False(NextFrameIsDrawn());
        });
    }

    [Fact]
    public void A_view_that_blends_over_its_last_result_is_always_drawn()
    {
        _target = new("trail", 4, 4, 0);
        for (int i = 0; i < 5; i++) Assert.True(NextFrameIsDrawn());
    }
}
