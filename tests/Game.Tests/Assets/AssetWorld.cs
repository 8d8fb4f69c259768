using System.Text;
using Kelvarin.Data;
using Kelvarin.Engine;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

/// <summary>A world with an asset cache over an empty resource database.</summary>
public abstract class AssetWorld : CoreWorld
{
    readonly FreshData _data;

    protected AssetWorld()
    {
        // Its databases belong to this world.
        _data = new();
        AssetManager.Initialize();
        AudioManager.Initialize();
    }

    protected static void Store(string key, object record) =>
        AssetManager.UpdateResource(
            key, record as byte[] ?? (record is string text ? Encoding.UTF8.GetBytes(text) : Serializer.Write(record, Link)), 1);

    /// <summary>In the tests everything is named by its key.</summary>
    static StoredLink Link(IStoredReference target) => new(KeyOf(target));

    static string KeyOf(IStoredReference target) => target switch
    {
        Sprite sprite => sprite.Name,
        Texture texture => texture.Name,
        SceneObject thing => thing.Name,
        Component component => component.Object.Name,
        Font => "fnt.",
        _ => throw new InvalidOperationException($"{target} has no name"),
    };

    protected static void Store(string key, SceneObject root) => Store(key, null, root);

    /// <summary>Stores the trees as a template or a scene and destroys them.</summary>
    protected static void Store(string key, SceneData? scene, params SceneObject[] roots)
    {
        AssetManager.UpdateResource(key, ObjectMapWriter.Write(roots, KeyOf, scene), 1);
        foreach (var root in roots) root.Destroy();
    }

    protected static SpriteData Picture(int width = 4, int height = 4) => new()
    {
        Texture2D = new Texture2Data
        {
            Width = width,
            Height = height,
            Format = PictureFormat.Color,
            Content = new byte[width * height * 4],
        },
    };

    /// <summary>Runs frames until the work is done.</summary>
    protected T Wait<T>(Task<T> work)
    {
        Until(() => work.IsCompleted);
        return work.GetAwaiter().GetResult();
    }

    protected void Until(Func<bool> done)
    {
        for (int i = 0; i < 2000 && !done(); i++)
        {
            Frame();
            Thread.Sleep(1);
        }
        Assert.True(done(), "nothing more happens");
    }

    public override void Dispose()
    {
        AssetManager.Close();
        _data.Dispose();
        base.Dispose();
        GC.SuppressFinalize(this);
    }
}
