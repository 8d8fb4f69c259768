using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class LazyWidgetTests : AssetWorld
{
    [Theory]
    [InlineData(false, false, 0)]
    [InlineData(false, true, 1)]
    [InlineData(true, false, 1)]
    [InlineData(true, true, 1)]
    public void A_page_is_created_once_whether_it_is_awaited_or_needed_at_once(bool autoCreate, bool isRead, int pages)
    {
        Store("pfb.page", new SceneObject("page"));
        var holder = new SceneObject("holder", active: false);
        var lazy = new LazyWidget { Prefab = "page", AutoCreate = autoCreate };
        holder.Add(lazy);
        holder.IsActive = true;
        Assert.Equal(0, holder.ChildCount);
        if (isRead) Assert.Same(lazy.Value, lazy.Value);
        Frame();
        Frame();
        Assert.Equal(pages, holder.ChildCount);
    }
}
