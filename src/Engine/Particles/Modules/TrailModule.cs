using System.Numerics;
using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ParticleTrailMode
{
    /// <summary>Each particle leaves a trail along its path.</summary>
    PerParticle,

    /// <summary>A ribbon joins the live particles in the order of their age.</summary>
    Ribbon,
}

/// <summary>Ribbons behind or between particles. The renderer gives them their sprite and material.</summary>
public sealed partial class TrailModule : ParticleModule
{
    /// <summary>A longer trail loses its oldest points early.</summary>
    const int MostPoints = 128;

    readonly List<Trail> _trails = [];
    readonly Stack<int> _unused = [];
    readonly List<RibbonPoint> _ribbon = [];
    float _now;

    /// <summary>How long a point of the trail stays, as a share of the particle's lifetime.</summary>
    [Stored] public MinMaxCurve Lifetime { get; set; } = 0.3f;

    [Stored] public ParticleTrailMode Mode { get; set; }

    /// <summary>The share of particles that have a trail.</summary>
    [Stored] public float Ratio { get; set; } = 1;

    /// <summary>The distance between two points of a trail.</summary>
    [Stored] public float MinVertexDistance { get; set; } = 0.1f;

    /// <summary>Trails stay behind in the world, also when the particles are local.</summary>
    [Stored] public bool WorldSpace { get; set; }

    /// <summary>A trail vanishes with its particle instead of running out.</summary>
    [Stored] public bool DieWithParticles { get; set; }

    [Stored] public TrailTextureMode TextureMode { get; set; }
    [Stored] public bool SizeAffectsWidth { get; set; } = true;
    [Stored] public bool SizeAffectsLifetime { get; set; }
    [Stored] public bool InheritParticleColor { get; set; } = true;

    /// <summary>Over the particle's life.</summary>
    [Stored] public MinMaxGradient ColorOverLifetime { get; set; } = Color.White;

    /// <summary>From the head at 0 to the tail at 1.</summary>
    [Stored] public MinMaxCurve WidthOverTrail { get; set; } = Curve.Linear((0, 1), (1, 0));

    /// <summary>From the head at 0 to the tail at 1.</summary>
    [Stored] public MinMaxGradient ColorOverTrail { get; set; } = Color.White;

    /// <summary>Particles take turns among so many ribbons.</summary>
    [Stored] public int RibbonCount { get; set; } = 1;

    /// <summary>As a sub-emitter, joins only particles that come from the same parent particle.</summary>
    [Stored] public bool SplitSubEmitterRibbons { get; set; }

    /// <summary>Each ribbon begins at the emitter.</summary>
    [Stored] public bool AttachRibbonsToTransform { get; set; }

    internal bool HasPoints => _unused.Count < _trails.Count;

    readonly record struct Point(Vector3 Position, float Time, float Width, Color Color);

    sealed class Trail
    {
        /// <summary>From the tail to the head.</summary>
        public List<Point> Points { get; } = [];
        public bool IsUsed { get; set; }
        public bool HasParticle { get; set; }
        public float Lifetime { get; set; }
        public float Random { get; set; }

        /// <summary>Which particles a ribbon joins.</summary>
        public (uint Parent, uint Turn) Group { get; set; }
    }

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        _now = HasPoints ? _now + step.Seconds : 0;
        foreach (var trail in _trails) trail.HasParticle = false;
        var toTrail = WorldSpace ? step.Space.ToWorld : Matrix4x4.Identity;
        if (Mode == ParticleTrailMode.Ribbon) Join(particles, toTrail, step.Space);
        else Extend(particles, toTrail);

        for (int i = 0; i < _trails.Count; i++)
        {
            var trail = _trails[i];
            if (!trail.IsUsed) continue;
            if (Mode == ParticleTrailMode.PerParticle) Shorten(trail);
            bool hasEnded = DieWithParticles || Mode == ParticleTrailMode.Ribbon || trail.Points.Count < 2;
            if (!trail.HasParticle && hasEnded) Release(i);
        }
    }

    internal void Clear()
    {
        for (int i = 0; i < _trails.Count; i++)
            if (_trails[i].IsUsed) Release(i);
    }

    /// <summary>From the space of the trails' points to the system's world.</summary>
    internal Matrix4x4 ToWorld(ParticleSpace space) => WorldSpace ? Matrix4x4.Identity : space.ToWorld;

    /// <summary>In the space of the points.</summary>
    internal Bounds Bounds()
    {
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        float width = WidthOverTrail.Peak;
        foreach (var trail in _trails)
        {
            foreach (var point in trail.Points)
            {
                var reach = new Vector3(Math.Abs(point.Width * width));
                (min, max) = (Vector3.MinNative(min, point.Position - reach), Vector3.MaxNative(max, point.Position + reach));
            }
        }
        return Data.Bounds.FromMinMax(min, max);
    }

    internal void Draw(DrawQueue queue, in Matrix4x4 toView, Color tint, Sprite? sprite, Material? material, RibbonStyle style)
    {
        float scale = ParticleSpace.ScaleOf(toView);
        foreach (var trail in _trails)
        {
            var points = CollectionsMarshal.AsSpan(trail.Points);
            float length = 0, passed = 0;
            for (int i = 1; i < points.Length; i++) length += Vector3.Distance(points[i - 1].Position, points[i].Position);
            if (!(length > 0)) continue;

            _ribbon.Clear();
            for (int i = points.Length - 1; i >= 0; i--)
            {
                // A path has the look of its head all along; a ribbon that of each particle.
                var look = Mode == ParticleTrailMode.Ribbon ? points[i] : points[^1];
                float share = passed / length;
                _ribbon.Add(new(
                    Vector3.Transform(points[i].Position, toView),
                    look.Width * WidthOverTrail.At(share, trail.Random) * scale,
                    look.Color * ColorOverTrail.At(share, trail.Random) * tint,
                    TextureMode.U(sprite, _ribbon.Count, points.Length - 1, passed, length)));
                if (i > 0) passed += Vector3.Distance(points[i - 1].Position, points[i].Position);
            }
            Ribbon.Draw(queue, CollectionsMarshal.AsSpan(_ribbon), sprite, material, style);
        }
    }

    void Extend(Span<Particle> particles, in Matrix4x4 toTrail)
    {
        foreach (ref var particle in particles)
        {
            if (particle.Random(ParticleChoice.Trail) >= Ratio) continue;
            float random = particle.Random(ParticleChoice.Trail, 1);
            // The random choice also tells whether the trail is still this particle's after the module was cleared.
            bool isOwn = particle.Trail > 0 && particle.Trail <= _trails.Count && _trails[particle.Trail - 1] is { IsUsed: true } known
                && known.Random == random;
            if (!isOwn) particle.Trail = Rent(random) + 1;

            var trail = _trails[particle.Trail - 1];
            trail.HasParticle = true;
            trail.Lifetime = Lifetime.At(particle.Life, random) * particle.Lifetime * (SizeAffectsLifetime ? particle.Size.X : 1);
            var points = trail.Points;
            // The head slides with the particle until it is far enough from the point before it to stay.
            bool isSliding = points.Count > 1 && Vector3.Distance(points[^1].Position, points[^2].Position) < MinVertexDistance;
            if (isSliding) points.RemoveAt(points.Count - 1);
            if (points.Count == MostPoints) points.RemoveAt(0);
            points.Add(PointOf(particle, toTrail));
        }
    }

    void Join(Span<Particle> particles, in Matrix4x4 toTrail, ParticleSpace space)
    {
        foreach (ref readonly var particle in particles)
        {
            var trail = RibbonOf((SplitSubEmitterRibbons ? particle.Parent : 0, particle.Number % (uint)Math.Max(RibbonCount, 1)));
            if (!trail.HasParticle) trail.Points.Clear();
            trail.HasParticle = true;
            trail.Points.Add(PointOf(particle, toTrail));
        }
        if (!AttachRibbonsToTransform) return;
        var emitter = Vector3.Transform(space.FromEmitter.Translation, toTrail);
        foreach (var trail in _trails)
            if (trail.HasParticle) trail.Points.Add(trail.Points[^1] with { Position = emitter });
    }

    Trail RibbonOf((uint Parent, uint Turn) group)
    {
        foreach (var trail in _trails)
            if (trail.IsUsed && trail.Group == group) return trail;
        var started = _trails[Rent(ParticleRandom.Hash(group.Parent + group.Turn))];
        started.Group = group;
        return started;
    }

    Point PointOf(in Particle particle, in Matrix4x4 toTrail)
    {
        var color = ColorOverLifetime.At(particle.Life, particle.Random(ParticleChoice.Trail, 2));
        float width = SizeAffectsWidth ? particle.Size.X * ParticleSpace.ScaleOf(toTrail) : 1;
        return new(Vector3.Transform(particle.Position, toTrail), _now, width, InheritParticleColor ? color * particle.Color : color);
    }

    /// <summary>Moves the tail smoothly along the path, instead of dropping one point at a time.</summary>
    void Shorten(Trail trail)
    {
        var points = trail.Points;
        float oldest = _now - trail.Lifetime;
        while (points.Count > 1 && points[1].Time <= oldest) points.RemoveAt(0);
        if (points.Count < 2 || points[0].Time >= oldest) return;
        float share = (oldest - points[0].Time) / (points[1].Time - points[0].Time);
        points[0] = points[0] with { Position = Vector3.Lerp(points[0].Position, points[1].Position, share), Time = oldest };
    }

    int Rent(float random)
    {
        if (!_unused.TryPop(out int index))
        {
            index = _trails.Count;
            _trails.Add(new());
        }
        (_trails[index].IsUsed, _trails[index].Random) = (true, random);
        return index;
    }

    void Release(int index)
    {
        _trails[index].IsUsed = false;
        _trails[index].Points.Clear();
        _unused.Push(index);
    }
}
