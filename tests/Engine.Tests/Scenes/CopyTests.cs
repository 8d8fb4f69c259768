using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

partial class Holder : Component
{
    [Stored] SceneObject _inside;
    [Stored] Component? _outside;
    [Stored] public List<int> Numbers = [];
    public int Runtime;

    public SceneObject Inside => _inside;
    public Component? Outside => _outside;

    public void Hold(SceneObject inside, Component outside) => (_inside, _outside) = (inside, outside);
}

public sealed class CopyTests : IDisposable
{
    readonly World _world = new(new ManualTime());

    public void Dispose() => _world.Dispose();

    [Fact]
    public void References_inside_the_tree_point_into_the_copy()
    {
        var other = new SceneObject("other").Add<Holder>();
        var root = new SceneObject("root") { Tag = "Guide", Layer = 3 };
        var child = new SceneObject("child", root, active: false);
        child.Add<RectTransform>().AnchoredPosition = new(5, 6);
        new SceneObject("made at run time", root) { IsTransient = true };
        var holder = root.Add<Holder>();
        holder.Hold(child, other);
        holder.Numbers = [1, 2];
        holder.Runtime = 7;
        holder.IsEnabled = false;
        root.Transform.LocalPosition = new(1, 2, 3);

        var copy = root.Copy(other.Object, "copy");

        var held = copy.Get<Holder>()!;
        Assert.Same(copy.Child(0), held.Inside);
        Assert.Same(other, held.Outside);
        Assert.Equal([1, 2], held.Numbers);
        Assert.NotSame(holder.Numbers, held.Numbers);
        Assert.Equal((0, false, true), (held.Runtime, held.IsRunning, held.IsAwake));
        Assert.Equal(("Guide", 3, 1), (copy.Tag, copy.Layer, copy.ChildCount));
        Assert.Equal(new Vector3(1, 2, 3), copy.Transform.LocalPosition);
        Assert.Equal(new Vector2(5, 6), copy.Child(0).Rect!.AnchoredPosition);
        Assert.False(copy.Child(0).IsActive);

        var inItself = copy.Copy(copy.Child(0));
        Assert.Equal((1, 0), (inItself.ChildCount, inItself.Child(0).ChildCount));
    }
}
