using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Local avoidance for all <see cref="RVOController"/> agents of the scene, by reciprocal velocity obstacles: each agent samples
/// velocities and takes the one that is nearest to what it wants and furthest from a collision.
/// </summary>
public sealed partial class RVOSimulator : Component
{
    const int MostNeighbours = 16, SampledDirections = 12;

    /// <summary>
    /// The cost of a collision that is about to happen, against a cost of 1 for missing the desired velocity by top speed.
    /// </summary>
    const float CollisionCost = 3;

    /// <summary>Agents that overlap part at this many times their overlap a second.</summary>
    const float SeparationRate = 6;

    static readonly Vector2[] Turns = [.. Enumerable.Range(0, SampledDirections).Select(i => Direction(i * MathF.Tau / SampledDirections))];

    readonly Neighbour[] _neighbours = new Neighbour[MostNeighbours];
    int _neighbourCount;
    float _elapsed;

    /// <param name="Offset">From the agent to the neighbour.</param>
    /// <param name="Share">The part of the avoiding that falls to the agent.</param>
    readonly record struct Neighbour(Vector2 Offset, float Distance, Vector2 Velocity, float Radii, float Share);

    /// <summary>Steps a second, at most one a frame. Between steps the agents keep their last answer.</summary>
    [Stored] public int DesiredSimulationFPS { get; set; } = 20;

    /// <summary>Makes agents prefer passing on the right, so that two who meet head-on don't mirror each other.</summary>
    [Stored] public float SymmetryBreakingBias { get; set; } = 0.1f;

    protected override void OnEnable() => World.Part<Navigation>().Simulators.Add(this);
    protected override void OnDisable() => World.Part<Navigation>().Simulators.Remove(this);

    internal void Simulate(List<RVOController> agents, PathGrid? walls)
    {
        _elapsed += World.Clock.Delta;
        if (_elapsed < 0.95f / Math.Max(DesiredSimulationFPS, 1)) return;
        foreach (var agent in agents) agent.Observe(_elapsed);
        _elapsed = 0;
        for (int i = 0; i < agents.Count; i++)
        {
            var agent = agents[i];
            agent.AvoidingVelocity = null;
            if (!agent.CanGiveWay || !(agent.MaxSpeed > 0)) continue;
            FindNeighbours(agents, i);
            if (_neighbourCount > 0) agent.AvoidingVelocity = ChooseVelocity(agent, walls);
        }
    }

    /// <summary>Keeps the nearest agents that could be met within the horizon, sorted by distance.</summary>
    void FindNeighbours(List<RVOController> agents, int index)
    {
        var agent = agents[index];
        int most = Math.Clamp(agent.MaxNeighbours, 0, MostNeighbours);
        float reach = 2 * agent.MaxSpeed * agent.AgentTimeHorizon;
        _neighbourCount = 0;
        for (int i = 0; i < agents.Count && most > 0; i++)
        {
            var other = agents[i];
            if (i == index || (other.Layer & agent.CollidesWith) == 0) continue;
            var offset = other.Position - agent.Position;
            float distance = offset.Length(), radii = agent.Radius + other.Radius;
            if (!(distance < reach + radii) || (_neighbourCount == most && distance >= _neighbours[most - 1].Distance)) continue;
            if (distance < 1e-4f)
            {
                // At one point there is no "away". Each pair gets a direction of its own, the same for both with opposite signs.
                distance = 1e-4f;
                offset = Direction((i * i + index * index) * 2.4f) * (i < index ? distance : -distance);
            }
            int at = Math.Min(_neighbourCount, most - 1);
            for (; at > 0 && _neighbours[at - 1].Distance > distance; at--) _neighbours[at] = _neighbours[at - 1];
            _neighbours[at] = new(offset, distance, other.Velocity, radii, ShareOf(agent, other));
            _neighbourCount = Math.Min(_neighbourCount + 1, most);
        }
    }

    static float ShareOf(RVOController agent, RVOController other)
    {
        if (!other.CanGiveWay || (agent.Layer & other.CollidesWith) == 0) return 1;
        float sum = agent.Priority + other.Priority;
        return sum > 0 ? Math.Clamp(other.Priority / sum, 0, 1) : 0.5f;
    }

    Vector2? ChooseVelocity(RVOController agent, PathGrid? walls)
    {
        var separation = Separation();
        if (separation == default && Danger(agent, agent.DesiredVelocity) == 0) return null;
        var preferred = agent.DesiredVelocity + separation;
        float speed = Math.Min(preferred.Length(), agent.MaxSpeed);
        var forward = speed > 1e-4f ? Vector2.Normalize(preferred) : Vector2.UnitX;
        var left = new Vector2(-forward.Y, forward.X);
        preferred = forward * speed;

        var best = Vector2.Zero;
        float least = float.PositiveInfinity;
        Consider(Vector2.Zero);
        Consider(preferred);
        Consider(agent.Velocity);
        foreach (var turn in Turns)
        {
            var direction = forward * turn.X + left * turn.Y;
            Consider(direction * agent.MaxSpeed);
            Consider(direction * agent.MaxSpeed * 0.4f);
        }
        // A finer look around the best one keeps the motion smooth.
        var coarse = best;
        for (int i = 0; i < SampledDirections; i += 2) Consider(coarse + Turns[i] * agent.MaxSpeed * 0.15f);
        return best;

        void Consider(Vector2 velocity)
        {
            if (velocity.Length() > agent.MaxSpeed * 1.001f) return;
            float detour = Vector2.Distance(velocity, preferred) + 0.2f * Vector2.Distance(velocity, agent.Velocity);
            float cost = (detour + SymmetryBreakingBias * Math.Max(Vector2.Dot(velocity, left), 0)) / agent.MaxSpeed;
            if (cost >= least) return;
            cost += CollisionCost * Danger(agent, velocity);
            if (cost >= least) return;
            if (HitsWall(agent, velocity, walls)) cost += CollisionCost;
            if (cost < least) (best, least) = (velocity, cost);
        }
    }

    /// <summary>The velocity that takes the agent out of those that it overlaps.</summary>
    Vector2 Separation()
    {
        var sum = Vector2.Zero;
        foreach (ref readonly var other in _neighbours.AsSpan(0, _neighbourCount))
            if (other.Distance < other.Radii) sum -= other.Offset / other.Distance * (other.Radii - other.Distance) * other.Share;
        return sum * 2 * SeparationRate;
    }

    /// <summary>0 when the velocity meets no neighbour within the horizon, up to 1 for a collision now.</summary>
    float Danger(RVOController agent, Vector2 velocity)
    {
        float danger = 0;
        foreach (ref readonly var other in _neighbours.AsSpan(0, _neighbourCount))
        {
            if (other.Share < 0.05f) continue;
            // The neighbour is expected to make its own part of the change.
            var relative = agent.Velocity + (velocity - agent.Velocity) / Math.Max(other.Share, 0.5f) - other.Velocity;
            float approach = Vector2.Dot(relative, other.Offset);
            if (approach <= 0) continue;
            float gap = other.Distance * other.Distance - other.Radii * other.Radii;
            if (gap <= 0)
            {
                danger = Math.Max(danger, Math.Min(2 * approach / other.Distance / agent.MaxSpeed, 1));
                continue;
            }
            float discriminant = approach * approach - relative.LengthSquared() * gap;
            if (discriminant <= 0) continue;
            float urgency = 1 - gap / (approach + MathF.Sqrt(discriminant)) / agent.AgentTimeHorizon;
            if (urgency > 0) danger = Math.Max(danger, urgency * urgency);
        }
        return danger;
    }

    static bool HitsWall(RVOController agent, Vector2 velocity, PathGrid? walls) =>
        walls is not null && walls.IsWalkable(agent.Position)
        && !walls.IsClear(agent.Position, agent.Position + velocity * agent.ObstacleTimeHorizon, 0);

    static Vector2 Direction(float radians) => new(MathF.Cos(radians), MathF.Sin(radians));
}
