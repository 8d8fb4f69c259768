using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>What a camera clears before it draws.</summary>
public enum CameraClear
{
    Color,

    /// <summary>Only the depth: earlier pixels stay, behind everything that it draws.</summary>
    Depth,
    Nothing,
}

/// <summary>How the sensor of a physical camera is fitted to a view with another aspect ratio.</summary>
public enum GateFit
{
    Horizontal,
    Vertical,

    /// <summary>The view shows a part of the sensor.</summary>
    Fill,

    /// <summary>The view shows all of the sensor and more.</summary>
    Overscan,

    /// <summary>The sensor is stretched to the view.</summary>
    None,
}

/// <summary>
/// Looks along its forward axis and draws to the screen or into a texture. Screen points are in logical units; with a target texture,
/// in its pixels.
/// </summary>
public sealed partial class Camera : Component
{
    [Stored] public bool Orthographic { get; set; }

    /// <summary>Half the height that an orthographic camera sees, in world units.</summary>
    [Stored] public float OrthographicSize { get; set; } = 5;

    /// <summary>Degrees from the lower to the upper edge.</summary>
    [Stored] public float FieldOfView { get; set; } = 60;

    /// <summary>Focal length and sensor decide the field of view.</summary>
    [Stored] public bool UsePhysicalProperties { get; set; }

    /// <summary>In millimetres, like <see cref="SensorSize"/>.</summary>
    [Stored] public float FocalLength { get; set; } = 50;

    [Stored] public Vector2 SensorSize { get; set; } = new(36, 24);
    [Stored] public GateFit GateFit { get; set; }

    /// <summary>Moves a perspective view without turning it, in widths and heights of the view: upright lines stay upright.</summary>
    [Stored] public Vector2 LensShift { get; set; }

    [Stored] public float NearClipPlane { get; set; } = 0.3f;
    [Stored] public float FarClipPlane { get; set; } = 1000;

    /// <summary>Cameras draw in this order, lowest first.</summary>
    [Stored] public float Depth { get; set; }

    /// <summary>One bit for each layer it sees.</summary>
    [Stored] public int CullingMask { get; set; } = -1;

    /// <summary>One bit for each layer whose canvases can be touched through it.</summary>
    [Stored] public int EventMask { get; set; } = -1;

    [Stored] public CameraClear Clear { get; set; }
    [Stored] public Color BackgroundColor { get; set; } = Color.Black;

    /// <summary>The part of the target that it fills, from 0 to 1 with y upwards.</summary>
    [Stored] public Rect Rect { get; set; } = new(0, 0, 1, 1);

    /// <summary>Null means the screen.</summary>
    [Stored] public RenderTexture? TargetTexture { get; set; }

    /// <summary>Replaces the material of everything it draws.</summary>
    [Stored] public Material? ReplacementMaterial { get; set; }

    /// <summary>It draws what casts shadows; see <see cref="Renderer.ShadowCastingMode"/>.</summary>
    [Stored] public bool IsShadowCamera { get; set; }

    /// <summary>Smooths the edges of solids: by multisampling on a graphics card, by a cheap filter under software drawing.</summary>
    [Stored] public bool SmoothEdges { get; set; } = true;

    /// <summary>Under software drawing it renders at this share of the resolution, 0.25 to 1. Overlay canvases stay sharp.</summary>
    [Stored] public float SoftwareScale { get; set; } = 1;

    /// <summary>
    /// Within a sorting order, renderers further along this axis are drawn first. Zero means the view direction; (0, 1, 0) puts those
    /// lower on the screen in front.
    /// </summary>
    [Stored] public Vector3 SortAxis { get; set; }

    /// <summary>Sorts by the distance from the camera instead of along <see cref="SortAxis"/>: turning then changes no order.</summary>
    [Stored] public bool SortByDistance { get; set; }

    /// <summary>Draws near solids first, which is faster. Off, they are drawn in the order in which they were enabled.</summary>
    [Stored] public bool SortSolids { get; set; } = true;

    /// <summary>This frame's depth buffer, while a <see cref="CameraEffect"/> asks for it.</summary>
    public DepthTexture? SceneDepth { get; internal set; }

    public Viewpoint Viewpoint => new(Transform.Position, Transform.Rotation, Orthographic, Zoom.Y);

    internal Lighting Lighting { get; } = new();

    Vector2 TargetSize => TargetTexture is { } target ? new(target.Width, target.Height) : Screen.Area.Size;

    /// <summary>Width divided by height: that of its view, unless one is set.</summary>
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
    public Matrix4x4 FromWorld => Frustum.FromWorld(Transform);

    public Matrix4x4 Projection => Frustum.Projection(Orthographic, Zoom, NearClipPlane, FarClipPlane, -2 * LensShift);

    Vector2 Zoom
    {
        get
        {
            var shape = new Vector2(1 / Aspect, 1);
            if (Orthographic) return shape * Frustum.ZoomOfSize(OrthographicSize);
            if (!UsePhysicalProperties) return shape * Frustum.ZoomOfAngle(FieldOfView);
            var sensor = new Vector2(2 * Math.Max(FocalLength, 0.1f)) / Vector2.Max(SensorSize, new(0.1f));
            return GateFit switch
            {
                GateFit.Horizontal => shape * sensor.X * Aspect,
                GateFit.Vertical => shape * sensor.Y,
                GateFit.Fill => shape * Math.Max(sensor.X * Aspect, sensor.Y),
                GateFit.Overscan => shape * Math.Min(sensor.X * Aspect, sensor.Y),
                _ => sensor,
            };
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

    /// <summary>The inverse of <see cref="ToViewport"/>: z is the distance ahead.</summary>
    public Vector3 FromViewport(Vector3 point)
    {
        var projection = Projection;
        float w = Orthographic ? 1 : point.Z;
        var clip = point.AsVector2() * 2 - Vector2.One - new Vector2(projection.M31, projection.M32);
        var ahead = new Vector3(clip.X * w / projection.M11, clip.Y * w / projection.M22, point.Z);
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

    /// <summary>The ray through a screen point: its origin on the near plane, and its unit direction.</summary>
    public (Vector3 Origin, Vector3 Way) RayAt(Vector2 screenPoint)
    {
        var origin = FromScreen(new(screenPoint, NearClipPlane));
        return (origin, Vector3.Normalize(FromScreen(new(screenPoint, NearClipPlane + 1)) - origin));
    }

    public bool Sees(in Bounds bounds) => Sees(bounds, FromWorld * Projection);

    internal bool SeesLayer(int layer) => (CullingMask >> layer & 1) != 0;

    internal bool Accepts(Renderer renderer) => SeesLayer(renderer.Object.Layer)
        && renderer.ShadowCastingMode != (IsShadowCamera ? ShadowCastingMode.Off : ShadowCastingMode.ShadowsOnly);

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

    protected override void OnEnable() => World.Part<Cameras>().All.Add(this);
    protected override void OnDisable() => World.Part<Cameras>().All.Remove(this);
}
