/*
 * Moves an image out of its mask and then frees it from the mask, and checks that CullStateChanged
 * reports these two changes and nothing at the start or on destruction.
 */
using System.Numerics;

namespace Kelvarin.Engine.Tests;

public sealed class CullingTests : UiWorld
{
    [Fact]
    public void A_graphic_reports_when_it_leaves_and_enters_its_mask()
    {
        var canvas = new SceneObject("canvas").Add<Canvas>();
        var mask = new SceneObject("mask", canvas.Object).Add<RectMask>();
        var image = new SceneObject("image", mask.Object).Add<Image>();
        List<bool> changes = [];
        image.CullStateChanged.Add(changes.Add);
        Frames(2);
        image.Transform.LocalPosition += new Vector3(5000, 0, 0);
        Frames(2);
        // The image is still 5000 units away, so it shows again only because the mask no longer
        // applies to it.
        image.Maskable = false;
        Frames(2);
        image.Object.Destroy();
        Frames();
        Assert.Equal([true, false], changes);
    }
}
