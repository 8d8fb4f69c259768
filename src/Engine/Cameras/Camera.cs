using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>What a camera wipes away before it draws.</summary>
public enum CameraClear
{
    Color,

    /// <summary>What is there stays, behind everything that is drawn.</summary>
    Depth,
    Nothing,
}

/// <summary>
/// Looks along its forward axis and shows what it sees on the screen or in a texture. Screen points are those of the logical screen;
/// with a target texture, of its pixels.
/// </summary>
public sealed partial class Camera : Component
{
    [Stored] public bool Orthographic { get; set; }

    /// <summary>Half the height that an orthographic camera sees, in world units.</summary>
    [Stored] public float OrthographicSize { get; set; } = 5;

    /// <summary>Degrees from the lower to the upper edge.</summary>
    [Stored] public float FieldOfView { get; set; } = 60;

    [Stored] public float NearClipPlane { get; set; } = 0.3f;
    [Stored] public float FarClipPlane { get; set; } = 1000;

    /// <summary>Cameras draw in this order, lowest first.</summary>
    [Stored] public float Depth { get; set; }

    /// <summary>One bit for each layer it sees.</summary>
    [Stored] public int CullingMask { get; set; } = -1;

    [Stored] public CameraClear Clear { get; set; }
    [Stored] public Color BackgroundColor { get; set; } = Color.Black;

    /// <summary>The part of the target that it fills, from 0 to 1 with y upwards.</summary>
    [Stored] public Rect Rect { get; set; } = new(0, 0, 1, 1);

    /// <summary>None means the screen.</summary>
    [Stored] public RenderTexture? TargetTexture { get; set; }

    /// <summary>Draws everything it sees in place of the things' own.</summary>
    [Stored] public Material? ReplacementMaterial { get; set; }

    /// <summary>
    /// Things of one sorting order that lie further along it are drawn first. Zero means the way the camera looks; (0, 1, 0) puts those
    /// lower on the screen in front.
    /// </summary>
    [Stored] public Vector3 SortAxis { get; set; }

    internal Lighting Lighting { get; } = new();

    Vector2 TargetSize => TargetTexture is { } target ? new(target.Width, target.Height) : Screen.Area.Size;

    /// <summary>Width for a height of 1: that of its view, until another one is set.</summary>
    public float Aspect
    {
        get
        {
            if (field > 0) return field;
            var size = TargetSize * Rect.Size;
            return size is { X: > 0, Y: > 0 } ? size.X / size.Y : 1;
        }
        set;
    }

    /// <summary>From the world to the space in front of the camera, z along its view.</summary>
    public Matrix4x4 FromWorld
    {
        get
        {
            var toWorld = Matrix4x4.CreateFromQuaternion(Transform.Rotation);
            toWorld.Translation = Transform.Position;
            Matrix4x4.Invert(toWorld, out var fromWorld);
            return fromWorld;
        }
    }

    public Matrix4x4 Projection
    {
        get
        {
            float near = NearClipPlane, far = Math.Max(FarClipPlane, near + 0.001f), depth = far - near;
            if (Orthographic)
            {
                float size = Math.Max(OrthographicSize, 0.0001f);
                return new(1 / (size * Aspect), 0, 0, 0, 0, 1 / size, 0, 0, 0, 0, 2 / depth, 0, 0, 0, -(far + near) / depth, 1);
            }
            near = Math.Max(near, 0.001f);
            depth = Math.Max(far - near, 0.001f);
            float zoom = 1 / MathF.Tan(Math.Clamp(FieldOfView, 1, 179) * MathF.PI / 360);
            return new(zoom / Aspect, 0, 0, 0, 0, zoom, 0, 0, 0, 0, (far + near) / depth, 1, 0, 0, -2 * far * near / depth, 0);
        }
    }

    /// <summary>From 0,0 at the lower left of its view to 1,1; z is the distance ahead, negative behind the camera.</summary>
    public Vector3 ToViewport(Vector3 world)
    {
        var ahead = Vector3.Transform(world, FromWorld);
        var clip = Vector4.Transform(ahead, Projection);
        // A point in the camera's own plane has no place in its view; the middle is as good as any.
        float w = clip.W == 0 ? float.PositiveInfinity : clip.W;
        return new(clip.X / w / 2 + 0.5f, clip.Y / w / 2 + 0.5f, ahead.Z);
    }

    /// <summary>Takes a point of the view with its distance ahead.</summary>
    public Vector3 FromViewport(Vector3 point)
    {
        var projection = Projection;
        float w = Orthographic ? 1 : point.Z;
        var ahead = new Vector3((point.X * 2 - 1) * w / projection.M11, (point.Y * 2 - 1) * w / projection.M22, point.Z);
        return Vector3.Transform(ahead, Transform.Rotation) + Transform.Position;
    }

    public Vector3 ToScreen(Vector3 world)
    {
        var point = ToViewport(world);
        return new((Rect.Min + new Vector2(point.X, point.Y) * Rect.Size) * TargetSize, point.Z);
    }

    public Vector3 FromScreen(Vector3 point)
    {
        var inside = (new Vector2(point.X, point.Y) / TargetSize - Rect.Min) / Rect.Size;
        return FromViewport(new(inside, point.Z));
    }

    /// <summary>The line of everything that lies under a screen point: where it begins, and its way with length 1.</summary>
    public (Vector3 Origin, Vector3 Way) RayAt(Vector2 screenPoint)
    {
        var origin = FromScreen(new(screenPoint, NearClipPlane));
        return (origin, Vector3.Normalize(FromScreen(new(screenPoint, NearClipPlane + 1)) - origin));
    }

    public bool Sees(in Bounds bounds) => Sees(bounds, FromWorld * Projection);

    internal static bool Sees(in Bounds bounds, in Matrix4x4 toClip)
    {
        // Outside when all eight corners lie beyond the same side.
        int beyondAll = 63;
        for (int i = 0; i < 8 && beyondAll != 0; i++)
        {
            var corner = bounds.Center + bounds.Extents * new Vector3((i & 1) * 2 - 1, (i & 2) - 1, (i & 4) / 2 - 1);
            var at = Vector4.Transform(corner, toClip);
            beyondAll &= (at.X < -at.W ? 1 : 0) | (at.X > at.W ? 2 : 0) | (at.Y < -at.W ? 4 : 0) | (at.Y > at.W ? 8 : 0)
                | (at.Z < -at.W ? 16 : 0) | (at.Z > at.W ? 32 : 0);
        }
        return beyondAll == 0;
    }

    protected override void OnEnable() => World.Part<Cameras>().Add(this);
    protected override void OnDisable() => World.Part<Cameras>().Remove(this);
}
