using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

public sealed class ObjectMapTests : IDisposable
{
    readonly World _world = new(new ManualTime());

    public void Dispose() => _world.Dispose();

    /// <summary>A tree whose components point to each other, to another template and to one of its components.</summary>
    byte[] Map(out SceneObject other)
    {
        other = new SceneObject("pfb.row");
        var row = other.Add<Holder>();
        var root = new SceneObject("root") { Tag = "Guide", Layer = 3 };
        var child = new SceneObject("child", root, active: false);
        child.Add<RectTransform>().AnchoredPosition = new(5, 6);
        var holder = root.Add<Holder>();
        child.Add<Holder>().Hold(other, holder);
        new SceneObject("grandchild", child);
        new SceneObject("second child", root);
        holder.Hold(child, row);
        holder.Numbers = [1, 2];
        byte[] map = ObjectMapWriter.Write([root], _ => "pfb.row");
        root.Destroy();
        return map;
    }

    [Fact]
    public void A_template_comes_back_whole_and_wakes_only_when_it_is_complete()
    {
        byte[] map = Map(out var other);
        object? Find(string key, Type wanted) => key == "pfb.row" ? other : null;
        using var reader = new ObjectMapReader(map, null, Find);
        Assert.Equal(["pfb.row"], reader.Assets);
        float progress = -1;
        while (reader.Next())
        {
            Assert.False(reader.Roots[0].IsActiveInTree);
            Assert.InRange(reader.Progress, progress, 0.999f);
            progress = reader.Progress;
        }
        var root = reader.Roots[0];
        var (child, holder) = (root.Child(0), root.Get<Holder>()!);
        Assert.Equal((1f, true, "Guide", 3, 2), (reader.Progress, root.IsActive, root.Tag, root.Layer, root.ChildCount));
        Assert.Equal(("grandchild", "second child", false), (child.Child(0).Name, root.Child(1).Name, child.IsActive));
        Assert.Equal(new(5, 6), child.Rect!.AnchoredPosition);
        Assert.Equal([1, 2], holder.Numbers);
        Assert.Same(child, holder.Inside);
        Assert.Same(other.Transform, holder.Outside); // the first that fits the member
        Assert.Equal((other, holder), (child.Get<Holder>()!.Inside, child.Get<Holder>()!.Outside));
        Assert.NotSame(root, ObjectMapReader.Read(map, null, Find));
    }

    [Fact]
    public void A_map_that_fails_leaves_nothing_behind()
    {
        byte[] map = Map(out _);
        int before = _world.Scenes.Active.Roots.Count;
        Assert.Throws<KeyNotFoundException>(() => ObjectMapReader.Read(map, null, (key, _) => throw new KeyNotFoundException(key)));
        using (var unfinished = new ObjectMapReader(map, null, (_, _) => null))
            for (int i = 0; i < 3; i++) unfinished.Next();

        // Whichever byte is damaged, it ends in an error that tells so, or reads as other values.
        for (int at = 0; at < map.Length; at++)
            foreach (byte other in (byte[])[0, 1, 2, 127, 255, (byte)(map[at] + 1)])
            {
                byte[] damaged = (byte[])map.Clone();
                damaged[at] = other;
                try
                {
                    ObjectMapReader.Read(damaged, null, (_, _) => null).Destroy();
                }
                catch (StoredException) { }
            }
        object empty = StoredType.Find("ObjectMap")!.Create();
        StoredType.Of(empty).Member("Objects")!.Set(empty, null);
        Assert.Throws<StoredException>(() => ObjectMapReader.Read(StoredObjects.Write(empty, [], _ => default), null, (_, _) => null));
        Assert.Equal(before, _world.Scenes.Active.Roots.Count);
    }
}
