/*
 * Turns the live particles and trails of one system into quads or meshes for a single view. The
 * constructor works out what all particles have in common: matrices, scale and, where they can be
 * shared, axes. Paint then queues the trails, sorts particle indices into a rented array and hands
 * them to PaintQuads or PaintMeshes, which only read the particles. Both transform a particle's
 * center apart from its axes, so the axis matrices carry neither translation nor scale; size gets
 * its scale from _scale.
 */
using System.Buffers;
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Puts the particles and trails of one system into the draw queue, for one view.</summary>
readonly ref struct ParticlePainter
{
    static readonly Material PlainMesh = new("particle", "unlit");
    static readonly Rect Whole = new(0, 0, 1, 1);

    readonly ParticleSystemRenderer _renderer;
    readonly ParticleSystem _system;
    readonly DrawQueue _queue;
    readonly Viewpoint _eye;
    readonly Matrix4x4 _worldToView, _toView;
    readonly Color _tint;
    readonly float _scale;
    readonly Vector3 _forward, _cameraPath;

    /// <summary>The axes of all particles, unless each has its own.</summary>
    readonly Matrix4x4 _axes;

    /// <param name="worldToView">From the system's world (see <see cref="ParticleSpace"/>) to the space of the vertices.</param>
    public ParticlePainter(
        ParticleSystemRenderer renderer, ParticleSystem system, DrawQueue queue, in Viewpoint eye, in Matrix4x4 worldToView, Color tint)
    {
        (_renderer, _system, _queue, _eye, _worldToView, _tint) = (renderer, system, queue, eye, worldToView, tint);
        _toView = system.Space.ToWorld * worldToView;
        // An uneven scale becomes one factor: first two axes of length 2 and 4 give 3.
        _scale = ParticleSpace.ScaleOf(_toView);
        _forward = eye.Forward;
        _cameraPath = system.Space.Host is null
            ? system.World.Part<ParticleWorld>().CameraVelocity * renderer.CameraVelocityScale
            : default;
        // Has to come last, because SharedAxes reads the fields set above.
        _axes = SharedAxes();
    }

    public void Paint(Material? material)
    {
        if (_system.Trails is { HasPoints: true } trails)
        {
            // The trail material replaces only the renderer's own material; if the caller passes a
            // different one, the trails use that too.
            var trailMaterial = material == _renderer.Material ? _renderer.TrailMaterial ?? material : material;
            var facing = _system.Space.Host is null ? (Vector3?)null : -_forward;
            trails.Draw(_queue, trails.ToWorld(_system.Space) * _worldToView, _tint, _renderer.TrailSprite, trailMaterial, new(facing));
        }
        int count = _system.ParticleCount;
        if (count == 0 || _renderer.RenderMode == ParticleRenderMode.None) return;

        // The rented array may be longer than asked for, so it is cut to count wherever it is
        // used.
        int[] order = ArrayPool<int>.Shared.Rent(count);
        Sort(order.AsSpan(0, count));
        if (_renderer.RenderMode == ParticleRenderMode.Mesh) PaintMeshes(order.AsSpan(0, count), material ?? PlainMesh);
        else PaintQuads(order.AsSpan(0, count), material);
        ArrayPool<int>.Shared.Return(order);
    }

    void Sort(Span<int> order)
    {
        bool isReversed = _renderer.SortMode == ParticleSortMode.OldestInFront;
        for (int i = 0; i < order.Length; i++) order[i] = isReversed ? order.Length - 1 - i : i;
        // On a canvas, sorting by distance falls back to index order.
        if (_renderer.SortMode != ParticleSortMode.Distance || _system.Space.Host is not null) return;

        var particles = _system.Particles;
        float[] nearness = ArrayPool<float>.Shared.Rent(order.Length);
        // Negated depth makes an ascending sort put the farthest first: depths 2 and 10 become -2
        // and -10, so the second is queued first. The eye's position is left out because it would
        // shift all keys equally. Keys match their indices only because order[i] is still i here.
        for (int i = 0; i < order.Length; i++) nearness[i] = -Vector3.Dot(Vector3.Transform(particles[i].Position, _toView), _forward);
        nearness.AsSpan(0, order.Length).Sort(order);
        ArrayPool<float>.Shared.Return(nearness);
    }

    void PaintQuads(ReadOnlySpan<int> order, Material? material)
    {
        var particles = _system.Particles;
        var sheet = _system.TextureSheetAnimation is { Enabled: true } animation ? animation : null;
        var custom = _system.CustomData is { Enabled: true } data ? data.First : null;
        var frame = new ParticleFrame(_renderer.Sprite, Whole);
        foreach (int index in order)
        {
            ref readonly var particle = ref particles[index];
            // Without an enabled sheet the pattern meets null and fails, so the frame made before
            // the loop serves all particles.
            if (sheet?.FrameOf(particle, _renderer.Sprite) is var (sprite, part)) frame = new(sprite, part);
            var color = particle.Color * _tint;
            // Has to precede the call to Quads, so that a skipped particle takes no vertices.
            if (!frame.IsDrawable || color.A < 0.002f || particle.IsKilled) continue;

            var center = Vector3.Transform(particle.Position, _toView);
            var (right, up) = QuadAxes(particle, center, frame.Aspect);
            var mirror = Mirror(particle);
            // Uses the axes before mirroring, so a flip mirrors the picture about the shifted
            // center without moving that center. A pivot of 0.5 in x moves the quad left by half
            // its width.
            center -= right * _renderer.Pivot.X + up * _renderer.Pivot.Y;
            var quad = _queue.Quads(frame.Texture, material, 1);
            frame.Fill(quad, center, right * mirror.X, up * mirror.Y, color.Rgba);
            if (custom is not null) quad[0].Custom = quad[1].Custom = quad[2].Custom = quad[3].Custom = (Half)custom.Of(particle).X;
        }
    }

    void PaintMeshes(ReadOnlySpan<int> order, Material material)
    {
        var meshes = _renderer.Meshes;
        if (meshes.Length == 0) return;
        foreach (int index in order)
        {
            ref readonly var particle = ref _system.Particles[index];
            if (particle.IsKilled) continue;
            // The choice depends on the seed and so lasts for life: with 3 meshes, 0.7 gives 2.1
            // and thus index 2. An empty or destroyed entry leaves its particles undrawn.
            if (meshes[(int)(particle.Random(ParticleChoice.Mesh) * meshes.Length)] is not { IsDestroyed: false } mesh) continue;
            var center = Vector3.Transform(particle.Position, _toView);
            // Applied from left to right: the pivot is in the mesh's own units, so it is scaled,
            // mirrored and turned along with it. The center is added afterwards to the translation
            // that this leaves.
            var toView = Matrix4x4.CreateTranslation(-_renderer.Pivot)
                * Matrix4x4.CreateScale(particle.Size * Mirror(particle) * _scale)
                * Matrix4x4.CreateFromQuaternion(Angles.ToRotation(particle.Rotation))
                * AxesOf(particle, center);
            toView.Translation += center;
            _queue.Add(mesh, material, toView, (particle.Color * _tint).Rgba);
        }
    }

    /// <summary>The whole width and the whole height of a particle's quad.</summary>
    (Vector3 Right, Vector3 Up) QuadAxes(in Particle particle, Vector3 center, float aspect)
    {
        var size = new Vector2(particle.Size.X, particle.Size.Y * aspect) * _scale;
        // Height of the view at the particle's depth; in an orthographic view depth doesn't
        // matter.
        float viewHeight = 2 / _eye.Zoom * (_eye.IsOrthographic ? 1 : Math.Abs(Vector3.Dot(center - _eye.Position, _forward)));
        float width = Math.Abs(size.X);
        // Limits the width to shares of the view's height and scales the height by the same
        // factor. With a view height of 10 and a maximum of 0.5, a width of 8 shrinks to 5. The
        // minimum is applied last and wins a conflict; a width of 0 would divide by zero.
        if (width > 0)
            size *= Math.Max(Math.Min(width, _renderer.MaxParticleSize * viewHeight), _renderer.MinParticleSize * viewHeight) / width;
        if (_renderer.RenderMode == ParticleRenderMode.Stretch) return Stretched(particle, center, size);

        Vector3 right, up;
        // A turn about z alone needs no quaternion; 90 degrees gives right (0, 1, 0) and up (-1,
        // 0, 0).
        if (particle.Rotation is { X: 0, Y: 0 })
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(particle.Rotation.Z));
            (right, up) = (new(cos, sin, 0), new(-sin, cos, 0));
        }
        else
        {
            var rotation = Angles.ToRotation(particle.Rotation);
            (right, up) = (Vector3.Transform(Vector3.UnitX, rotation), Vector3.Transform(Vector3.UnitY, rotation));
        }
        var axes = AxesOf(particle, center);
        return (Vector3.TransformNormal(right * size.X, axes), Vector3.TransformNormal(up * size.Y, axes));
    }

    (Vector3 Right, Vector3 Up) Stretched(in Particle particle, Vector3 center, Vector2 size)
    {
        var toViewer = _eye.ToViewer(center);
        var velocity = Vector3.TransformNormal(particle.TotalVelocity, _toView);
        var path = velocity * _renderer.VelocityScale - _cameraPath;
        // Removes the part along the line of sight, which keeps the quad facing the viewer.
        path -= toViewer * Vector3.Dot(path, toViewer);
        // A particle without visible motion relative to the camera takes the direction of its own
        // velocity, then the camera's right.
        var along = path.DirectionOr((velocity - toViewer * Vector3.Dot(velocity, toViewer)).DirectionOr(_eye.Right));
        // The path adds to the length: size 1, length scale 2 and a path of 3 make 5. Rotation
        // plays no part.
        return (along * size.X * _renderer.LengthScale + path, Vector3.Cross(along, toViewer) * size.Y);
    }

    Vector3 Mirror(in Particle particle)
    {
        var (mirror, shares) = (Vector3.One, _renderer.Flip);
        if (shares == Vector3.Zero) return mirror;
        // Each axis draws its own number below 1, so a share of 0 never flips and a share of 1
        // always does.
        for (int axis = 0; axis < 3; axis++)
            if (particle.Random(ParticleChoice.Flip, axis) < shares[axis]) mirror[axis] = -1;
        return mirror;
    }

    Matrix4x4 AxesOf(in Particle particle, Vector3 center)
    {
        // Relies on the order of ParticleAlignment: values before Facing share one set of axes,
        // the others need them per particle.
        if (_renderer.Alignment < ParticleAlignment.Facing || _system.Space.Host is not null) return _axes;
        var forward = _renderer.Alignment == ParticleAlignment.Facing
            ? -_eye.ToViewer(center)
            : Vector3.TransformNormal(particle.TotalVelocity, _toView).DirectionOr(_forward);
        return Looking(forward, _renderer.AllowRoll ? _eye.Up : Vector3.UnitY);
    }

    Matrix4x4 SharedAxes()
    {
        // The first match wins, so the order of these cases matters. The quarter turn about x lays
        // the quad's y axis along the world's z.
        if (_renderer.RenderMode == ParticleRenderMode.HorizontalBillboard)
            return Matrix4x4.CreateRotationX(MathF.PI / 2) * ParticleSpace.Unscaled(_worldToView) with { Translation = default };
        if (_renderer.Alignment == ParticleAlignment.Local)
            return ParticleSpace.Unscaled(_system.Space.FromEmitter * _toView) with { Translation = default };
        // On a canvas the viewer always looks straight at the world's x-y plane.
        if (_renderer.Alignment == ParticleAlignment.World || _system.Space.Host is not null)
            return ParticleSpace.Unscaled(_worldToView) with { Translation = default };
        // Without its y part the view direction turns the quad about the vertical only. Looking
        // straight up or down leaves no direction, so the camera's up steps in.
        if (_renderer.RenderMode == ParticleRenderMode.VerticalBillboard)
            return Looking((_forward with { Y = 0 }).DirectionOr(_eye.Up), Vector3.UnitY);
        // With roll the quads tilt with the camera; otherwise the world's y axis keeps them
        // upright.
        return _renderer.AllowRoll ? Matrix4x4.CreateFromQuaternion(_eye.Rotation) : Looking(_forward, Vector3.UnitY);
    }

    static Matrix4x4 Looking(Vector3 forward, Vector3 up) => Matrix4x4.CreateFromQuaternion(Angles.LookRotation(forward, up));
}
