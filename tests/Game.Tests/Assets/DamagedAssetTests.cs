/*
 * Loads assets whose bytes were damaged or whose sizes can't be real, and checks that the asset
 * manager gives an object or throws one of the expected exceptions. The first test stores one
 * small good asset of each of seven kinds, then round by round damages one, loads it, clears the
 * manager and puts the good bytes back, so that no round depends on the one before. The second
 * stores well-formed data with impossible sizes.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Tests;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

/// <summary>Assets may come damaged from the disk or the network, or be made to do harm.</summary>
public sealed class DamagedAssetTests : AssetWorld
{
    [Fact, Trait("soak", "assets")]
    public void Damaged_assets_are_refused_or_read_as_others_and_never_kept_in_part()
    {
        var any = new Texture("tex2.any", 1, 1);
        Store("tex2.any", new Texture2Data { Width = 1, Height = 1, Format = PictureFormat.Color, Content = new byte[4] });
        Store("spr.a", Picture());
        Store("mat.a", new MaterialData { Vectors = { ["_A"] = Vector4.One }, Textures = [new("_Picture", any, default, Vector2.One)] });
        Store("msh.a", new MeshData { Vertices = [default, Vector3.UnitX, Vector3.UnitY], UV = new Vector2[3], Triangles = [0, 1, 2] });
        Store("fnt.a", new FontData { Families = ["Noto Sans"] });
        Store("aor.a", StoredObjects.Write(new AnimatorController { States = [new() { Clip = new() { Length = 1 } }] }, _ => default));
        var root = new SceneObject("root");
        new SceneObject("icon", root).Add<Image>().Sprite = new Sprite("spr.a", any, new(0, 0, 1, 1));
        new SceneObject("text", root).Add<Label>().Text = "文字";
        Store("pfb.a", root);

        string[] keys = ["spr.a", "tex2.any", "mat.a", "msh.a", "fnt.a", "aor.a", "pfb.a"];
        var whole = keys.ToDictionary(key => key, key => AssetManager.LoadResource(key).Content);
        var dice = new Random(Soak.Seed);
        int read = 0, refused = 0;
        // The keys take turns: 700 rounds damage each of the seven 100 times.
        for (int i = 0; i < Soak.Count(700, 50_000); i++)
        {
            string key = keys[i % keys.Length];
            byte[] damaged = [.. whole[key]];
            // One to three bytes change. A byte may be hit twice or get the value it had, so a
            // round can leave the asset whole.
            for (int changes = dice.Next(1, 4); changes > 0; changes--) damaged[dice.Next(damaged.Length)] = (byte)dice.Next(256);
            // About one round in eight is also cut short, to anything from no bytes to all but
            // one, since the upper bound of Next is exclusive.
            AssetManager.UpdateResource(key, dice.Next(8) == 0 ? damaged[..dice.Next(damaged.Length)] : damaged, 1);
            try
            {
                AssetManager.RequireAsset<object>(key, null);
                read++;
            }
            catch (Exception e) when (e is StoredException or InvalidDataException or KeyNotFoundException)
            {
                refused++;
                Assert.Equal(0, AssetManager.ReferenceCount(key));
            }
            AssetManager.Clear();
            // The prefab uses the sprite too, so the sprite's count is checked whichever key was
            // damaged.
            Assert.Equal((0, 0), (AssetManager.ReferenceCount("spr.a"), AssetManager.Anchor.Object.ChildCount));
            AssetManager.UpdateResource(key, whole[key], 1);
            Log.Clear();
        }
        // Without this the test would also pass if the damage never reached the reader, or if
        // nothing could be loaded.
        Assert.True(read > 0 && refused > 0);
    }

    [Fact]
    public void Pictures_of_impossible_size_are_refused()
    {
        // 65536 times 65536 is 2^32, which wraps to 0 in an int, so a size check on the plain
        // product would miss it.
        foreach (var (width, height) in ((int, int)[])[(65536, 65536), (0, 5), (-4, -4), (int.MaxValue, 1)])
        {
            Store("tex2.a", new Texture2Data { Width = width, Height = height, Format = PictureFormat.Color });
            Assert.Throws<StoredException>(() => "a".LoadTexture2D(null));
        }
        foreach (var part in (Rect[])[new(0, 0, 1e30f, 1e30f), new(-1, 0, 2, 2), new(1, 1, 0, 1)])
        {
            var sprite = Picture();
            sprite.Rect = part;
            Store("spr.a", sprite);
            Assert.Throws<StoredException>(() => "a".LoadSprite(null));
        }
    }
}
