using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Rules;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

/// <summary>A popup with a picture and a row that it copies.</summary>
sealed partial class Popup : AssetRootWidget
{
    [Stored] public Image Icon;
    [Stored] public SceneObject? Row;
}

public sealed class AssetCacheTests : AssetWorld
{
    static void StorePopup(string icon = "spr.icon", SceneObject? row = null)
    {
        var popup = new SceneObject("Popup");
        var image = new SceneObject("icon", popup).Add<Image>();
        image.Sprite = new Sprite(icon, new Texture("any", 1, 1), new(0, 0, 1, 1));
        (popup.Add<Popup>().Icon, popup.Get<Popup>()!.Row) = (image, row);
        Store("pfb.popup", popup);
        row?.Destroy();
    }

    [Fact]
    public void An_asset_stays_as_long_as_some_root_holds_it()
    {
        Store("spr.icon", Picture());
        var (first, second) = (new VirtualAssetRoot(), new VirtualAssetRoot());
        var sprite = "Icon".LoadSprite(first);
        Assert.Same(sprite, "icon".LoadSprite(first));
        Assert.Equal(1, AssetManager.ReferenceCount("spr.icon"));
        "icon".LoadSprite(second);
        "icon".LoadSprite(null);
        Assert.Equal(3, AssetManager.ReferenceCount("spr.icon"));

        // One key that isn't there doesn't keep the others from being given back.
        first.Requires = ["spr.none", .. first.Requires!];
        AssetManager.Release(first);
        AssetManager.Release(first);
        AssetManager.Clear();
        Assert.Equal((1, false), (AssetManager.ReferenceCount("spr.icon"), sprite.IsDestroyed));
        AssetManager.Release(second);
        Assert.Equal((0, true), (AssetManager.ReferenceCount("spr.icon"), sprite.IsDestroyed));
        Assert.NotSame(sprite, "icon".LoadSprite(first));
    }

    [Fact]
    public void A_template_keeps_its_assets_whoever_asked_first()
    {
        Store("spr.icon", Picture());
        StorePopup();
        var first = Helper.getAssetRoot<Popup>();
        var second = Helper.getAssetRoot<Popup>();
        Assert.Equal((false, "pfb.popup"), (first.Object.IsActiveInTree, first.Object.Name));
        Assert.NotSame(first.Icon, second.Icon);
        first.Object.SetParent(null);
        first.Object.Destroy();
        Assert.False(second.Icon.Sprite!.IsDestroyed);
        Assert.Same(second, second.Icon.Object.GetAssetRoot());

        var sprite = second.Icon.Sprite;
        second.Object.SetParent(null);
        second.Object.Destroy();
        Assert.Equal((0, 0, true), (AssetManager.ReferenceCount("pfb.popup"), AssetManager.ReferenceCount("spr.icon"), sprite.IsDestroyed));

        // Neither does a window that was never shown keep them for ever.
        Helper.getAssetRoot<Popup>().Object.Destroy();
        AssetManager.AfterSceneLoaded();
        Assert.Equal(0, AssetManager.ReferenceCount("pfb.popup"));

        // Who uses the shared template itself may lose it with the scene; the next one gets another.
        var template = "popup".LoadGameObject(null);
        template.Destroy();
        Assert.False("popup".LoadGameObject(null).IsDestroyed);
        Assert.Equal(1, AssetManager.ReferenceCount("pfb.popup"));
    }

    [Fact]
    public void A_shared_template_can_hold_its_own_assets()
    {
        Store("spr.icon", Picture());
        StorePopup();
        var template = AssetManager.RequireAssetRootGameObject("popup");
        AssetManager.Clear();
        Assert.Equal((false, 1), (template.IsDestroyed, AssetManager.ReferenceCount("pfb.popup")));
        AssetManager.Release(template.Get<Popup>()!);
        Assert.Equal((true, 0), (template.IsDestroyed, AssetManager.ReferenceCount("spr.icon")));
    }

    [Fact]
    public void Every_kind_is_read_from_its_record()
    {
        var sprite = Picture(40, 20);
        (sprite.Pivot, sprite.Border, sprite.PixelsPerUnit, sprite.Rect) = (new Vector2(5, 10), new(2, 4, 6, 8), 2, new(10, 0, 20, 20));
        Store("spr.a", sprite);
        var made = "a".LoadSprite(null);
        Assert.Equal((new(10, 10), new(0.25f, 0.5f), new(1, 2, 3, 4)), (made.Size, made.Pivot, made.Border));

        Store("tex2.a", new Texture2Data
        {
            Width = 1,
            Height = 2,
            Format = PictureFormat.Coverage,
            Content = [1, 2],
            WrapMode = TextureWrap.Repeat,
            WrapModeV = TextureWrap.Edge,
        });
        var texture = "a".LoadTexture2D(null);
        Assert.Equal((TextureWrap.Repeat, TextureWrap.Edge, "tex2.a"), (texture.WrapX, texture.WrapY, texture.Name));

        Store("mat.a", new MaterialData
        {
            Shader = "lit",
            Floats = { ["_Process"] = 3 },
            Textures = [new("_Picture", texture, new(1, 2), new(3, 4)), new("_Other", null, default, Vector2.One)],
        });
        var material = "a".LoadMaterial(null);
        Assert.Equal((3, new(1, 2, 3, 4)), (material.GetFloat("_Process"), material.GetVector("_PictureArea")));
        Assert.Same(texture, material.Textures["_Picture"]);
        Assert.Equal(2, AssetManager.ReferenceCount("tex2.a"));

        Store("msh.a", new MeshData { Vertices = [default, Vector3.UnitX, Vector3.UnitY], Triangles = [0, 1, 2] });
        Assert.Equal(Vector3.One with { Z = 0 }, "a".LoadMesh(null).Bounds.Max);
        Store(
            "aor.a",
            StoredObjects.Write(new AnimatorController { Name = "a", Sprites = [made] }, target => new StoredLink(((Sprite)target).Name)));
        Assert.Same(made, "a".LoadAnimator(null).Sprites[0]);
        Store("txt.a", "文字");
        Assert.Equal("文字", "a".LoadTextAsset(null));

        Store("fnt.a", new FontData { Families = ["Noto Serif CJK SC"] });
        Assert.Equal("fnt.a", "a".LoadFont(null).Name);
        AssetManager.Clear();
        Assert.Equal((1, 0), (AssetManager.ReferenceCount("fnt.a"), AssetManager.ReferenceCount("txt.a")));
        Assert.Same(Font.Default, " ".LoadFont(null));
    }

    [Fact]
    public void Configuration_is_shared_keeps_its_defaults_and_can_be_copied()
    {
        Store("cfg.duelcfg", new DuelCfg());
        var lazy = Helper.lazyCfg<DuelCfg>(null);
        Assert.Equal(0, AssetManager.ReferenceCount("cfg.duelcfg"));
        Assert.Same(lazy.Value, Helper.getCfg<DuelCfg>(new VirtualAssetRoot()));
        Assert.NotSame(lazy.Value, StoredCopy.Of(lazy.Value));
        Store("cfg.cardcfgs", new DuelCfg());
        Assert.Throws<InvalidCastException>(() => Helper.getCfg<CardCfgs>(null));
    }

    [Fact]
    public void What_cannot_be_loaded_is_told_and_leaves_nothing()
    {
        Assert.Throws<KeyNotFoundException>(() => "none".LoadSprite(null));
        Assert.Contains(Log, entry => entry.Message.StartsWith("资源:spr.none加载异常:", StringComparison.Ordinal));
        StorePopup("spr.missing");
        Assert.Throws<KeyNotFoundException>(() => "popup".LoadGameObject(null));

        // A template that shows itself, and one that does so by way of another.
        Store("spr.icon", Picture());
        StorePopup(row: new SceneObject("pfb.popup"));
        Assert.Throws<StoredException>(() => "popup".LoadGameObject(null));
        Assert.Throws<StoredException>(() => Wait(AssetManager.RequireGameObjectCoroutine("popup", null)));
        StorePopup(row: new SceneObject("pfb.other"));
        var other = new SceneObject("other");
        other.Add<Popup>().Row = new SceneObject("pfb.popup");
        Store("pfb.other", other);
        Assert.Throws<StoredException>(() => "other".LoadGameObject(null));
        var both = Task.WhenAll(AssetManager.RequireGameObjectCoroutine("popup", null),
            AssetManager.RequireGameObjectCoroutine("other", null));
        Assert.Throws<StoredException>(() => Wait(both));
        Assert.Equal((0, 0), (AssetManager.ReferenceCount("spr.icon"), AssetManager.Anchor.Object.ChildCount));
    }

    [Fact]
    public void Who_asks_for_an_asset_on_its_way_gets_the_same_one()
    {
        Store("spr.icon", Picture());
        StorePopup(row: new SceneObject("pfb.row"));
        Store("pfb.row", new SceneObject("row"));
        var root = new VirtualAssetRoot();
        var first = AssetManager.RequireGameObjectCoroutine("popup", root);
        var second = AssetManager.RequireGameObjectCoroutine("popup", null);
        // This one can't wait.
        var third = "popup".LoadGameObject(null);
        Assert.Same(third, Wait(first));
        Assert.Same(third, Wait(second));
        Assert.Equal(
            (2, 1, 1),
            (AssetManager.ReferenceCount("pfb.popup"), AssetManager.ReferenceCount("pfb.row"), AssetManager.ReferenceCount("spr.icon")));
        AssetManager.Release(root);
        AssetManager.Clear();
        Assert.Equal(
            (0, 0, 0),
            (AssetManager.ReferenceCount("pfb.row"), AssetManager.ReferenceCount("spr.icon"), AssetManager.Anchor.Object.ChildCount));
    }
}
