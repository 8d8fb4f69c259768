namespace Kelvarin.Engine;

/// <summary>
/// Runs path finding in each frame, after the behaviour trees: followers ask for paths, the graph searches, agents agree on their
/// velocities, followers move.
/// </summary>
public sealed class Navigation : WorldPart
{
    readonly HookList _planning = new(static follower => ((PathFollower)follower).Plan());
    readonly HookList _moving = new(static follower => ((PathFollower)follower).Advance());

    /// <summary>The graph that was enabled last.</summary>
    public PathGraph? Graph => Graphs.Count > 0 ? Graphs[^1] : null;

    /// <summary>The simulator that was enabled last.</summary>
    public RVOSimulator? Simulator => Simulators.Count > 0 ? Simulators[^1] : null;

    internal List<PathGraph> Graphs { get; } = [];
    internal List<RVOSimulator> Simulators { get; } = [];
    internal List<RVOController> Agents { get; } = [];

    /// <summary>How many <see cref="RVONavmesh"/> components are enabled.</summary>
    internal int WallSources { get; set; }

    protected internal override PartOrder Order => PartOrder.PathFollowing;

    protected internal override void OnAnimate()
    {
        _planning.Run();
        for (int i = 0; i < Graphs.Count; i++) Graphs[i].ServeRequests();
        Simulator?.Simulate(Agents, WallSources > 0 ? Graph?.Grid : null);
        _moving.Run();
    }

    internal void Add(PathFollower follower)
    {
        _planning.Add(follower);
        _moving.Add(follower);
    }

    internal void Remove(PathFollower follower)
    {
        _planning.Remove(follower);
        _moving.Remove(follower);
    }
}
