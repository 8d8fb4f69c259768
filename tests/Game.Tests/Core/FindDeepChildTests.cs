using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class FindDeepChildTests
{
    [Theory]
    [InlineData("near", "root/near")]
    [InlineData("far", "root/first/near/far")]
    [InlineData("near/far", "root/first/near/far")]
    [InlineData("none", null)]
    public void A_direct_child_wins_and_then_each_subtree_is_searched_in_turn(string name, string? path)
    {
        using var world = new World(new ManualTime());
        var root = new SceneObject("root");
        _ = new SceneObject("far", new SceneObject("near", new SceneObject("first", root)));
        _ = new SceneObject("far", new SceneObject("second", root));
        _ = new SceneObject("near", root);
        Assert.Equal(path, FindDeepChild.Search(root.Transform, name)?.Object.Path);
    }
}
