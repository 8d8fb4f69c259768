using System.Numerics;
using Kelvarin.Engine;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Gallery;

/// <summary>
/// A piece of world behind a gallery page, with a camera that fills the page. Such a page is destroyed when its tab is left, and built
/// again when it is next shown.
/// </summary>
sealed class GalleryStage : Component
{
    /// <summary>The parent for everything in the world.</summary>
    public SceneObject Root { get; private set; } = null!;

    /// <summary>A perspective camera at (0, 0, -10) that looks along z.</summary>
    public Camera Camera { get; private set; } = null!;

    /// <summary>Adds a copy of a template; the page must have <see cref="GalleryPageAttribute.NeedsContent"/>.</summary>
    public SceneObject Spawn(string template, Vector3 position = default)
    {
        // Placed before it wakes, so that bodies and trails start where it stands.
        var holder = new SceneObject("holder", Root, active: false);
        var copy = AssetManager.RequireGameObject(template, null).Copy(holder, template);
        copy.Transform.LocalPosition = position;
        copy.SetParent(Root);
        holder.Destroy();
        return copy;
    }

    /// <summary>Adds an object with one component to the world.</summary>
    public T Add<T>(string name, Vector3 position = default, SceneObject? parent = null) where T : Component, new()
    {
        var made = new SceneObject(name, parent ?? Root);
        made.Transform.LocalPosition = position;
        return made.Add<T>();
    }

    protected override void OnWake()
    {
        Root = new SceneObject("stage");
        Camera = Add<Camera>("camera", new(0, 0, -10));
        Camera.Object.Tag = "MainCamera";
        (Camera.Rect, Camera.BackgroundColor) = (new(0, 0, 1, 1 - GalleryScreen.PageTop / Screen.Height), Look.Night);
    }

    protected override void OnDestroy()
    {
        Root.Destroy();
        World.Clock.Scale = 1;
        World.Part<Cameras>().UseLightOf(null, []);
        World.Part<Gizmos>().IsShown = false;
    }
}

static class GalleryStages
{
    /// <summary>Makes the page see-through and puts a world behind it.</summary>
    public static GalleryStage AddStage(this SceneObject page) => page.Add<GalleryStage>();

    /// <summary>Adds a switch for the gizmos at the right end of a bar.</summary>
    public static void OutlineSwitch(this SceneObject bar, string caption)
    {
        bar.Text(caption, 784, 0, 100, 112, 32, Look.Haze);
        bar.Switch("outlines", 872, 24, false, isOn => bar.World.Part<Gizmos>().IsShown = isOn);
    }
}
