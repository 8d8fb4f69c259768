namespace Kelvarin.Engine;

interface IRayHit
{
    Collider Collider { get; }
    float Distance { get; }
}

/// <summary>What <see cref="Physics2D"/> and <see cref="Physics3D"/> share: the registry of components and the course of a step.</summary>
public abstract class PhysicsPart : WorldPart
{
    /// <summary>The layer mask that lets a query see everything.</summary>
    public const int AllLayers = -1;

    private protected const float MaxRayLength = 10_000;

    int _lastColliderId, _moveVersion, _matrixVersion;
    bool _isStale;

    private protected PhysicsPart() => Contacts = new ContactTracker(this);

    public LayerMatrix LayerMatrix { get; } = new();

    internal ContactTracker Contacts { get; }
    internal List<Collider> Colliders { get; } = [];
    internal List<PhysicsBody> Bodies { get; } = [];

    /// <summary>Restores the default gravity and layer matrix.</summary>
    public virtual void Reset() => LayerMatrix.Reset();

    protected internal override void OnSceneActivated() => Reset();

    internal int NextColliderId() => ++_lastColliderId;

    internal void MarkStale() => _isStale = true;

    /// <summary>Colliders of one body don't touch each other, and neither do two colliders without a body.</summary>
    internal bool CanTouch(Collider a, Collider b) => a.AttachedBody != b.AttachedBody && LayerMatrix[a.Object.Layer, b.Object.Layer];

    /// <summary>Whether two solid colliders are so near that their contact goes on.</summary>
    internal abstract bool AreClose(Collider a, Collider b);

    /// <summary>Moves the bodies, calls their <see cref="PhysicsBody.FinishStep"/> and tells <see cref="Contacts"/> what touches.</summary>
    private protected abstract void Simulate(float seconds);

    private protected static bool IsWanted(Collider collider, int mask, bool triggers) =>
        (mask >> collider.Object.Layer & 1) != 0 && (triggers || !collider.IsTrigger);

    /// <summary>Keeps the list sorted, with only the nearest hit of each collider.</summary>
    private protected static void InsertHit<T>(List<T> hits, T hit) where T : struct, IRayHit
    {
        int index = 0;
        for (; index < hits.Count && hits[index].Distance <= hit.Distance; index++)
            if (hits[index].Collider == hit.Collider) return;
        for (int later = hits.Count - 1; later >= index; later--)
            if (hits[later].Collider == hit.Collider) hits.RemoveAt(later);
        hits.Insert(index, hit);
    }

    /// <summary>Brings the simulation up to date with the scene; costs nothing if nothing has changed since the last call.</summary>
    internal void Sync()
    {
        _isStale |= _moveVersion != World.MoveVersion;
        // The parts of a composite invalidate it, which takes a second pass.
        for (int pass = 0; pass < 2 && _isStale; pass++)
        {
            _isStale = false;
            foreach (var body in Bodies) body.Sync();
            foreach (var collider in Colliders) collider.Sync();
            foreach (var body in Bodies) body.SyncMass();
        }
        _moveVersion = World.MoveVersion;
    }

    protected internal sealed override void OnBeforeStep()
    {
        foreach (var body in Bodies) body.EndInterpolation();
    }

    protected internal sealed override void OnStep()
    {
        if (_matrixVersion != LayerMatrix.Version)
        {
            _matrixVersion = LayerMatrix.Version;
            foreach (var collider in Colliders) collider.InvalidateShapes();
        }
        // An object's layer changes without notice.
        _isStale = true;
        Sync();
        if (Bodies.Count > 0)
        {
            float seconds = World.Clock.FixedStep;
            foreach (var body in Bodies) body.BeginStep(seconds);
            Simulate(seconds);
        }
        Contacts.FinishStep();
    }

    protected internal sealed override void OnStepsDone()
    {
        float fraction = World.Clock.StepFraction;
        foreach (var body in Bodies) body.Interpolate(fraction);
    }
}
