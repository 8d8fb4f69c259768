using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>
/// Works on the finished picture of the camera on the same object, before the user interface is drawn. Several run in the order of
/// their components. While none is needed the camera draws straight to its target.
/// </summary>
public abstract class CameraEffect : Component
{
    /// <summary>It reads <see cref="Camera.SceneDepth"/>.</summary>
    protected internal virtual bool NeedsDepth => false;

    /// <summary>The size in pixels at which the scene is drawn for it; null for that of the camera's view.</summary>
    protected internal virtual Vector2? SceneSize => null;

    /// <summary>Asked each frame; false skips the effect and its cost.</summary>
    protected internal virtual bool IsNeeded(DrawQueue queue) => true;

    /// <summary>
    /// Must cover the destination, usually with <see cref="DrawQueue.Blit(Texture, in View, Material?)"/> as its last pass.
    /// </summary>
    protected internal abstract void Apply(DrawQueue queue, RenderTexture source, in View destination);
}
