using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Script.UI.Diary;

namespace Kelvarin.Game.Tests;

/// <summary>The diary's widgets that wait for a scene to use them.</summary>
public sealed class DiaryWidgetTests : CoreWorld
{
    readonly SceneObject _canvas;

    public DiaryWidgetTests() => CanvasHelper.Build(_canvas = new("canvas"));

    [Fact]
    public void The_stick_reports_its_direction_in_each_frame_until_it_is_let_go()
    {
        var knob = new SceneObject("knob", _canvas);
        var rect = knob.Add<RectTransform>();
        rect.AnchorMin = rect.AnchorMax = default;
        rect.AnchoredPosition = new(200, 300);
        var stick = knob.Add<DiaryJoyStick>();
        (stick._radius, stick._speedCurve) = (50, Curve.Linear((0, 0), (1, 4)));
        List<Vector2> moves = [];
        stick.JoyStick.Add(moves.Add);

        stick.OnDrag(new() { Position = new(200, 325) });
        Frame();
        stick.OnDrag(new() { Position = new(0, 300) });
        Frame();
        Assert.Equal([new(0, 2), new(-4, 0)], moves);
        Assert.Equal(new(150, 300), rect.AnchoredPosition);

        stick.OnEndDrag(new());
        Frame();
        Assert.Equal((2, Vector2.Zero), (moves.Count, rect.AnchoredPosition));
    }

    [Fact]
    public void The_overlay_shows_from_its_start_until_it_is_tapped()
    {
        var cover = new SceneObject("cover", _canvas, active: false);
        cover.Add<RectTransform>();
        var button = cover.Add<Button>();
        var overlay = cover.Add<DiaryOverAnim>();
        cover.IsActive = true;
        Assert.False(cover.IsActive);
        overlay.StartAnim();
        Assert.True(cover.IsActive);
        button.Clicked.Invoke();
        Assert.False(cover.IsActive);
    }
}
