using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class ThumbTests : CoreWorld
{
    internal sealed class Cover : CycleScrollViewItem
    {
        public bool IsCenter;
        public int Moved;
        public override void SetSelectState(bool isCenter) => IsCenter = isCenter;
        public override void OnTranslated() => Moved++;
    }

    readonly SceneObject _canvas;

    public ThumbTests() => CanvasHelper.Build(_canvas = new("canvas"));

    (CycleScrollView View, Cover[] Covers) Carousel(int count)
    {
        var thing = new SceneObject("carousel", _canvas, active: false);
        thing.Add<RectTransform>().Size = new(1000, 400);
        var view = thing.Add<CycleScrollView>();
        view.PositionCurve = Curve.Linear((0, -0.5f), (1, 0.5f));
        view.ScaleCurve = view.AlphaCurve = view.DepthCurve = Curve.Linear((0, 0), (0.5f, 1), (1, 0));
        // Covers change their order among each other; the list keeps the first one.
        var covers = new Cover[count];
        for (int i = 0; i < count; i++) covers[i] = new SceneObject($"cover {i}", thing).Add<RectTransform>().Object.Add<Cover>();
        thing.IsActive = true;
        Frame();
        return (view, covers);
    }

    [Fact]
    public void A_carousel_that_is_hidden_in_mid_glide_has_settled_when_it_is_shown_again()
    {
        var (view, _) = Carousel(5);
        view.SwitchToNext();
        Frame();
        var target = view.CurrentCenterItem!;
        view.Object.IsActive = false;
        view.Object.IsActive = true;
        Assert.Equal((true, true, 0f), (view.IsOrdered, ((Cover)target).IsCenter, MathF.Round(target.RectTransform.AnchoredPosition.X)));
    }

    void Rest()
    {
        for (int i = 0; i < 40; i++) Frame();
    }

    [Theory]
    [InlineData(5, 2)]
    [InlineData(4, 3)]
    public void The_carousel_turns_the_nearest_cover_to_the_middle(int count, int center)
    {
        var (view, covers) = Carousel(count);
        int Center()
        {
            var middle = Assert.Single(covers, cover => cover.IsCenter);
            Assert.Equal((view.CurrentCenterItem, 0f), (middle, MathF.Round(middle.RectTransform.AnchoredPosition.X)));
            return Array.IndexOf(covers, middle);
        }
        Assert.Equal(center, Center());

        string told = "";
        async void Wait()
        {
            await view;
            told = "rests";
        }
        view.SwitchToNext();
        // One thing after the other: this comes too early.
        view.SwitchToNext();
        Wait();
        Assert.Equal("", told);
        Rest();
        Assert.Equal(((center + 1) % count, "rests"), (Center(), told));

        // Let go anywhere, also after many rounds: the nearest one comes, by the short way.
        float step = 1000f / count;
        foreach (float way in (float[])[0.4f, -0.4f, 0.6f, -0.6f, 7.4f, -12.6f])
        {
            int before = Center();
            int parts = 200;
            for (int i = 0; i < parts; i++) view.OnDrag(way * step / parts);
            view.OnEndDrag();
            Rest();
            int expected = before + (int)MathF.Round(way);
            Assert.Equal((expected % count + count) % count, Center());
        }
        Assert.All(covers, cover => Assert.InRange(cover.Moved, 1, 20));

        // Caught in the middle of a glide and taken further: still only one is marked.
        int start = Center();
        view.SwitchToNext();
        Frame();
        view.OnDrag(step);
        view.OnEndDrag();
        Rest();
        Assert.Equal((start + 2) % count, Center());
    }

    [Fact]
    public void The_stick_follows_the_thumb_and_tells_where_it_points()
    {
        var stick = new SceneObject("stick", _canvas, active: false);
        stick.Add<RectTransform>().Size = new(1080, 1920);
        stick.Add<CanvasGroup>();
        var key = new SceneObject("key", stick);
        key.Add<Button>();
        stick.Add<JoyStick>().Key = key.Add<StickKey>();
        var plate = new SceneObject("base", stick).Add<RectTransform>();
        plate.AnchoredPosition = new(-300, -600);
        var knob = new SceneObject("knob", plate.Object).Add<StickButton>();
        knob.Object.Require<RectTransform>();
        new SceneObject("area", knob.Object).Add<Image>();
        stick.IsActive = true;

        (Vector2 Way, float Strength) moved = default;
        int ends = 0, moves = 0;
        JoyStick.OnStickMove = (way, strength) => (moved, moves) = ((way, strength), moves + 1);
        JoyStick.OnStickMoveEnd = () => ends++;
        PointerEvent At(float x, float y) => new() { Position = new(x, y) };

        knob.OnPointerDown(At(200, 400));
        Assert.Equal(new(200 - 540, 400 - 960), plate.AnchoredPosition);
        knob.OnDrag(At(200, 450));
        Frame();
        Frame();
        Assert.Equal((new Vector2(0, 1), 0.5f, 2), (moved.Way, moved.Strength, moves));
        // Too far: the base comes along.
        knob.OnDrag(At(400, 400));
        Frame();
        Assert.Equal((new Vector2(1, 0), 1f), moved);
        Assert.Equal(300 - 540, plate.AnchoredPosition.X);
        knob.OnPointerUp(At(400, 400));
        knob.OnEndDrag(At(400, 400));
        Frame();
        Assert.Equal((4 - 1, 1, new Vector2(-300, -600)), (moves, ends, plate.AnchoredPosition));

        // Hidden under the thumb, it is ready for the next one.
        knob.OnPointerDown(At(200, 400));
        knob.OnDrag(At(200, 450));
        stick.IsActive = false;
        Assert.Equal((2, new Vector2(-300, -600), true), (ends, plate.AnchoredPosition, knob.Object.Child(0).Get<Image>()!.RaycastTarget));
        (JoyStick.OnStickMove, JoyStick.OnStickMoveEnd) = (null, null);
    }
}
