using System.Numerics;

namespace Kelvarin.Engine.Tests;

public sealed class TransformTests : IDisposable
{
    readonly World _world = new(new ManualTime());

    public void Dispose() => _world.Dispose();

    static RectTransform Rect(string name, SceneObject? parent = null) => new SceneObject(name, parent).Add<RectTransform>();

    static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.01f, $"{expected} expected, not {actual}");

    [Fact]
    public void World_values_follow_everything_above()
    {
        var a = new SceneObject("a").Transform;
        var b = new SceneObject("b", a.Object).Transform;
        var c = new SceneObject("c", b.Object).Transform;
        c.LocalPosition = new(1, 0, 0);
        Near(new(1, 0, 0), c.Position);
        a.LocalAngles = new(0, 0, 90);
        b.LocalScale = new(2);
        a.LocalPosition = new(10, 0, 0);
        Near(new(10, 2, 0), c.Position);
        c.Position = new(10, 6, 0);
        Near(new(3, 0, 0), c.LocalPosition);

        c.Object.SetParent(a.Object, keepWorld: true);
        Near(new(10, 6, 0), c.Position);
        Near(new(2), c.LocalScale);
        c.Object.SetParent(null);
        Near(new(6, 0, 0), c.Position);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(30, 40, 50)]
    [InlineData(350, 200, 10)]
    [InlineData(0, 180, 0)]
    [InlineData(0, 0, 270)]
    public void Angles_are_read_as_they_were_written(float x, float y, float z)
    {
        var t = new SceneObject("a").Transform;
        t.LocalAngles = new(x, y, z);
        var turned = Vector3.Transform(new(1, 2, 3), t.LocalRotation);
        t.LocalAngles = t.LocalAngles;
        Near(turned, Vector3.Transform(new(1, 2, 3), t.LocalRotation));
        t.LookAt(t.Position + new Vector3(3, -1, 2));
        Near(Vector3.Normalize(new(3, -1, 2)), t.Forward);
    }

    [Fact]
    public void Rectangles_follow_their_anchors()
    {
        var screen = Rect("screen");
        screen.Size = new(1000, 2000);
        var bar = Rect("bar", screen.Object);
        (bar.AnchorMin, bar.AnchorMax, bar.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
        (bar.SizeDelta, bar.AnchoredPosition) = (new(-40, 100), new(0, -10));
        var button = Rect("button", bar.Object);
        (button.AnchorMin, button.AnchorMax) = (new(1, 0.5f), new(1, 0.5f));
        button.AnchoredPosition = new(-50, 0);

        Assert.Equal(new(960, 100), bar.Size);
        Near(new(0, 990, 0), bar.Position);
        Near(new(430, 940, 0), button.Position);

        screen.Size = new(500, 1000);
        Assert.Equal(new(460, 100), bar.Size);
        Near(new(180, 440, 0), button.Position);
        Assert.Equal(new(-50, 0), button.AnchoredPosition);

        // An object that becomes an area only now takes those below along.
        var plain = new SceneObject("plain", screen.Object);
        var inside = Rect("inside", plain);
        inside.Fill();
        Assert.Equal(new(0, 0), inside.Size);
        plain.Add<RectTransform>();
        Assert.Equal(new(100, 100), inside.Size);

        bar.Fill(10, 20, 30, 40);
        Assert.Equal(new(460, 940), bar.Size);
        var corners = new Vector3[4];
        bar.GetWorldCorners(corners);
        Near(new(-240, -480, 0), corners[0]);
        Near(new(220, 460, 0), corners[2]);
    }

    [Fact]
    public void An_object_keeps_the_rectangle_it_has()
    {
        var rect = Rect("panel");
        Assert.Same(rect, rect.Object.Add<RectTransform>());
        Assert.Same(rect, rect.Object.Add<Transform>());
    }

    [Theory]
    [InlineData(0, 2, 0, 90)]
    [InlineData(1, 0, 1, 45)]
    [InlineData(5, 0, 0, 0)]
    [InlineData(-3, 0, 0, 180)]
    public void A_thing_is_aimed_at_once_or_step_by_step(float x, float y, float z, float degrees)
    {
        var way = new Vector3(x, y, z);
        var gun = new SceneObject("gun").Transform;
        gun.Right = way;
        Near(Vector3.Normalize(way), gun.Right);
        Assert.Equal(degrees, Angles.Between(Vector3.UnitX, way), 0.01);
        if (z == 0) Near(Vector3.UnitZ, gun.Forward);

        gun.Rotation = Angles.RotateTowards(Quaternion.Identity, gun.Rotation, 50);
        Assert.Equal(Math.Min(degrees, 50), Angles.Between(Vector3.UnitX, gun.Right), 0.01);
    }
}
