using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class PoolTests : CoreWorld
{
    Component Owner()
    {
        var owner = new SceneObject("owner");
        World.Scenes.MakePersistent(owner);
        return owner.Transform;
    }

    [Fact]
    public void Pooled_items_outlive_their_scene_and_never_have_two_users()
    {
        int made = 0;
        var pool = new FreeUsedList<SceneObject>(Owner(), () => new SceneObject($"{++made}"));
        var list = new SceneObject("list");
        SceneObject[] items = [pool.Alloc(), pool.Alloc(), pool.Alloc()];
        foreach (var item in items) item.SetParent(list);
        // As when two things are hit at once, and each gives the bullet back.
        pool.Free(items[1]);
        pool.Free(items[1]);
        pool.Recycle();
        Assert.All(items, item => Assert.False(item.IsActiveInTree));

        var scenes = World.Scenes;
        scenes.Activate(scenes.Create("next"));
        scenes.Unload(list.Scene);
        Frame();
        Assert.True(list.IsDestroyed);
        items[0].Destroy();
        string[] next = [pool.Alloc().Name, pool.Alloc().Name, pool.Alloc().Name];
        Assert.Equal(["2", "3", "4"], next);
        pool.Dispose();
        Assert.All(items, item => Assert.True(item.IsDestroyed));
    }

    [Fact]
    public void A_ring_keeps_the_newest()
    {
        var ring = new CircularArray<int>(3, [1, 2, 3, 4]);
        ring.Push(5);
        Assert.Equal([3, 4, 5], Enumerable.Range(0, ring.Count).Select(i => ring[i]));
    }

    [Fact]
    public void A_slow_pool_serves_all_who_wait_and_leaves_nothing_behind()
    {
        List<SceneObject> made = [], got = [];
        var pool = new FreeUsedListAsync<SceneObject>(Owner(), Make);
        pool.Preloading();
        Take();
        Take();
        for (int i = 0; i < 10; i++) Frame();
        Assert.Equal(2, got.Count);
        Assert.Equal(made, got);
        pool.Free(got[1]);
        pool.Recycle();
        Take();
        Assert.Same(got[1], got[2]);
        pool.Preloading();
        pool.Dispose();
        for (int i = 0; i < 10; i++) Frame();
        Assert.Equal([true, true, true], made.Select(item => item.IsDestroyed));

        async void Take() => got.Add(await pool.Alloc());

        async CoroutineTask<SceneObject> Make()
        {
            await AwaiterHelper.Yield;
            made.Add(new SceneObject("item"));
            return made[^1];
        }
    }

    sealed class Buffer
    {
        public int Users;
    }

    [Fact]
    public void A_pool_for_all_threads_gives_nothing_to_two_of_them()
    {
        var pool = new ConcurrentCachePool<Buffer>(2);
        Buffer first = new();
        Assert.Equal([true, true, false], [pool.Free(first), pool.Free(new()), pool.Free(new())]);
        Assert.Same(first, pool.Alloc());
        int shared = 0;
        Parallel.For(0, 20_000, _ =>
        {
            var buffer = pool.Alloc();
            if (Interlocked.Increment(ref buffer.Users) > 1) Interlocked.Increment(ref shared);
            Interlocked.Decrement(ref buffer.Users);
            pool.Free(buffer);
        });
        Assert.Equal(0, shared);
    }

    [Fact]
    public void A_list_is_searched_and_filled_in_parts()
    {
        List<int> list = [1, 2, 4, 6];
        list.AddSizeTo(6, 7);
        list.AddSizeTo(3, 9);
        Assert.Equal([1, 2, 4, 6, 7, 7], list);
        Assert.Equal((true, false, true), (list.RangeAll(1, 3, int.IsEvenInteger), list.RangeAll(1, 4, int.IsEvenInteger),
            list.RangeAll(5, 0, int.IsEvenInteger)));
        Assert.Equal((true, false, false), (list.RangeAny(0, 2, int.IsEvenInteger), list.RangeAny(4, 2, int.IsEvenInteger),
            list.RangeAny(1, 0, int.IsEvenInteger)));
        list.Replace(int.IsOddInteger, 8);
        list.Replace(int.IsNegative, 9);
        Assert.Equal([8, 2, 4, 6, 7, 7], list);
        list.Fill(3);
        Assert.All(list, item => Assert.Equal(3, item));
    }
}
