/*
 * Turns the shapes that components ask for into thin quads on the screen. OnDraw gathers the
 * sources from all scenes, sets camera, colour and matrix for each one, and calls its DrawGizmos,
 * which calls back into the shape methods here. Every shape is broken down into Line calls; Line
 * applies the matrix, clips and projects, and ScreenLine queues the quad. The queue is set just
 * while OnDraw runs, so shapes asked for at other times draw nothing.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A component that can outline what is invisible in the game: a collider, a grid, a path.</summary>
public interface IDrawsGizmos
{
    /// <summary>Called each frame while gizmos are shown and the component is enabled. Colour and matrix start at their defaults.</summary>
    void DrawGizmos(Gizmos gizmos);
}

/// <summary>
/// Debug lines over the whole picture, seen through the main camera. Under an overlay canvas positions are screen points.
/// </summary>
public sealed class Gizmos : WorldPart
{
    const float LineWidth = 3;
    /// <summary>
    /// Used for any arc, however short, so a half turn gets as many pieces as a full circle.
    /// </summary>
    const int CircleSegments = 32;

    static readonly Color DefaultColor = new(0.24f, 0.84f, 0.65f);

    readonly List<IDrawsGizmos> _sources = [];
    DrawQueue? _queue;
    /// <summary>
    /// Null while positions are taken as screen points, which makes Line skip the projection.
    /// </summary>
    Camera? _camera;
    Matrix4x4 _toClip;

    public bool IsShown { get; set; }
    public Color Color { get; set; } = DefaultColor;

    /// <summary>From the space of the following shapes to the world.</summary>
    public Matrix4x4 Matrix { get; set; } = Matrix4x4.Identity;

    protected internal override int DrawOrder => 200;

    public void Line(Vector3 from, Vector3 to)
    {
        (from, to) = (Vector3.Transform(from, Matrix), Vector3.Transform(to, Matrix));
        if (_camera is null)
        {
            ScreenLine(from.AsVector2(), to.AsVector2());
            return;
        }
        var (a, b) = (Vector4.Transform(from, _toClip), Vector4.Transform(to, _toClip));
        // In clip space the near plane lies where Z = -W, so this sum is positive in front of it,
        // zero on it and negative behind. With 3 at one end and -1 at the other, the line crosses
        // the plane at 3 / (3 + 1), or 0.75 of the way.
        float aheadA = a.Z + a.W, aheadB = b.Z + b.W;
        if (aheadA <= 0 && aheadB <= 0) return;
        // What is behind the near plane would be mirrored onto the screen.
        var crossing = Vector4.Lerp(a, b, aheadA / (aheadA - aheadB));
        // An end behind the plane is moved to the crossing. With both ends in front the crossing
        // goes unused, so it doesn't matter that equal sums make its division meaningless.
        ScreenLine(OnScreen(_camera, aheadA < 0 ? crossing : a), OnScreen(_camera, aheadB < 0 ? crossing : b));
    }

    public void Line(Vector2 from, Vector2 to) => Line(new Vector3(from, 0), new Vector3(to, 0));

    public void Polyline(ReadOnlySpan<Vector3> points, bool closed = false)
    {
        for (int i = 1; i < points.Length; i++) Line(points[i - 1], points[i]);
        // With two points the closing line would repeat the first one.
        if (closed && points.Length > 2) Line(points[^1], points[0]);
    }

    public void Polyline(ReadOnlySpan<Vector2> points, bool closed = false)
    {
        for (int i = 1; i < points.Length; i++) Line(points[i - 1], points[i]);
        if (closed && points.Length > 2) Line(points[^1], points[0]);
    }

    public void Rect(Rect area) => Polyline([area.Min, new(area.X, area.YMax), area.Max, new(area.XMax, area.Y)], closed: true);

    public void Box(Vector3 center, Vector3 size)
    {
        // The bits of a corner's number are its sides: 1 for X, 2 for Y, 4 for Z. Joining each
        // corner to those with one more bit set draws each of the 12 edges once; corner 1 goes to
        // 3 and 5.
        for (int corner = 0; corner < 8; corner++)
        {
            for (int axis = 1; axis < 8; axis *= 2)
                if ((corner & axis) == 0) Line(Corner(corner), Corner(corner | axis));
        }

        // Corner 5 has the X and Z bits, so it is the center plus size times (0.5, -0.5, 0.5).
        Vector3 Corner(int i) => center + size * (new Vector3(i & 1, i >> 1 & 1, i >> 2) - new Vector3(0.5f));
    }

    /// <summary>In the XY plane.</summary>
    public void Circle(Vector2 center, float radius) => Circle(new Vector3(center, 0), radius);

    /// <inheritdoc cref="Circle(Vector2, float)"/>
    public void Circle(Vector3 center, float radius) => Arc(center, Vector3.UnitX * radius, Vector3.UnitY * radius);

    public void Sphere(Vector3 center, float radius)
    {
        Circle(center, radius);
        Arc(center, Vector3.UnitX * radius, Vector3.UnitZ * radius);
        Arc(center, Vector3.UnitY * radius, Vector3.UnitZ * radius);
    }

    /// <summary>Between the centres of its two ends.</summary>
    public void Capsule(Vector3 from, Vector3 to, float radius)
    {
        // Two equal ends give no direction to normalize, so the Y axis steps in and the shape
        // becomes a ball.
        var along = from == to ? Vector3.UnitY : Vector3.Normalize(to - from);
        // The cross product vanishes for parallel vectors, so an axis close to Z is crossed with X
        // instead.
        var first = Vector3.Normalize(Vector3.Cross(along, Math.Abs(along.Z) < 0.9f ? Vector3.UnitZ : Vector3.UnitX)) * radius;
        var second = Vector3.Cross(along, first);
        foreach (var side in (ReadOnlySpan<Vector3>)[first, second])
        {
            Line(from + side, to + side);
            Line(from - side, to - side);
            // Half a turn from one side over the tip to the opposite side, which closes the two
            // lines into an outline.
            Arc(to, side, along * radius, 0.5f);
            Arc(from, side, -along * radius, 0.5f);
        }
        Arc(from, first, second);
        Arc(to, first, second);
    }

    /// <summary>A share of an ellipse that starts at center + x and turns towards center + y.</summary>
    public void Arc(Vector3 center, Vector3 x, Vector3 y, float turns = 1)
    {
        var last = center + x;
        for (int i = 1; i <= CircleSegments; i++)
        {
            // The angle comes from i rather than from a running sum, so rounding errors don't add
            // up. With half a turn, step 16 of 32 is a quarter circle and lands on center + y.
            var (sin, cos) = MathF.SinCos(MathF.Tau * turns * i / CircleSegments);
            var next = center + x * cos + y * sin;
            Line(last, next);
            last = next;
        }
    }

    protected internal override void OnDraw(DrawQueue queue)
    {
        if (!IsShown) return;
        _sources.Clear();
        for (int i = 0; i < World.Scenes.All.Count; i++)
        {
            foreach (var root in World.Scenes.All[i].Objects) root.GetAllInChildren(_sources);
        }
        var main = World.Part<Cameras>().Main;
        _toClip = main is null ? default : main.FromWorld * main.Projection;
        _queue = queue;
        queue.Begin(View.OfScreen);
        // Keeps the lines inside the main camera's part of the screen. Its Rect holds shares, so
        // an X of 0.5 on a screen 1280 wide starts at 640.
        if (main is not null) queue.PushClip(new(main.Rect.X * Screen.Width, main.Rect.Y * Screen.Height, main.Rect.Width * Screen.Width,
            main.Rect.Height * Screen.Height));
        foreach (var source in _sources)
        {
            if (source is not Component { IsRunning: true } component) continue;
            bool isOnScreen = component.Object.Rect is not null && component.Object.GetInParents<Canvas>() is { IsOverlay: true };
            (_camera, Color, Matrix) = (isOnScreen ? null : main, DefaultColor, Matrix4x4.Identity);
            // Colour and matrix were reset just above, so what one source sets doesn't carry over
            // to the next.
            source.DrawGizmos(this);
        }
        _sources.Clear();
        (_queue, _camera) = (null, null);
    }

    /// <summary>
    /// Dividing by W gives -1 to 1 across the view, and half of that is an offset from the centre
    /// of the camera's Rect. For a Rect that fills the screen, 1 becomes 0.5 + 0.5, the far edge.
    /// </summary>
    static Vector2 OnScreen(Camera camera, Vector4 clip) =>
        (camera.Rect.Center + clip.AsVector2() / clip.W / 2 * camera.Rect.Size) * Screen.Area.Size;

    void ScreenLine(Vector2 from, Vector2 to)
    {
        // A line without length has no direction, and normalizing it would give NaN corners.
        if (_queue is null || from == to) return;
        var along = Vector2.Normalize(to - from) * LineWidth / 2;
        var side = new Vector2(-along.Y, along.X);
        // The quad reaches half a line width past both ends, so joined lines overlap at their
        // corners. From (0, 0) to (10, 0) it covers -1.5 to 11.5 in X and -1.5 to 1.5 in Y.
        ReadOnlySpan<Vector2> corners = [from - along - side, from - along + side, to + along + side, to + along - side];
        var quad = _queue.Quads(null, null, 1);
        for (int i = 0; i < 4; i++) (quad[i].Position, quad[i].Uv, quad[i].Color) = (new(corners[i], 0), default, Color.Rgba);
    }
}
