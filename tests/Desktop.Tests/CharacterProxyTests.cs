using Kelvarin.Game;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Tests;

public sealed class CharacterProxyTests
{
    const string TextureKey = "tex2.chr.bai.body";

    [Fact]
    public void A_character_is_loaded_once_and_released_by_a_blank_name_a_failed_load_or_the_end_of_its_scene()
    {
        using var phone = new Phone { ExpectedError = "nobody" };
        var proxy = CharacterProxy.Instance!;
        proxy.ShowModel("bai");
        var model = proxy.GetModel();
        proxy.ShowModel("bai");
        Assert.Same(model, proxy.GetModel());
        Assert.Equal(1, AssetManager.ReferenceCount(TextureKey));

        proxy.ShowModel("  ");
        proxy.SetVisible(true);
        AssertRemoved();

        proxy.ShowModel("bai");
        Assert.ThrowsAny<Exception>(() => proxy.ShowModel("nobody"));
        AssertRemoved();

        proxy.ShowModel("bai");
        phone.Settle();
        Assert.True(proxy.GetVisible());
        phone.LoadAnew();
        AssertRemoved();

        void AssertRemoved()
        {
            Assert.Null(proxy.GetModel());
            Assert.False(proxy.GetVisible());
            Assert.Equal(0, AssetManager.ReferenceCount(TextureKey));
        }
    }
}
