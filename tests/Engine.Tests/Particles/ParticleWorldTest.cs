/*
 * Gives particle tests a world to place systems in, and keeps what is logged on the test's own
 * thread from construction until Dispose. A derived test places systems, plays time with Seconds
 * and then reads the systems or Logged.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

/// <summary>A world with a canvas, in which particle systems are placed and what they log is kept.</summary>
public abstract class ParticleWorldTest : UiWorld
{
    readonly int _thread = Environment.CurrentManagedThreadId;

    protected ParticleWorldTest() => Log.MessageLogged += Note;

    protected List<string> Logged { get; } = [];

    public override void Dispose()
    {
        // The event is shared with other tests, so a handler left on it would keep this instance
        // reachable and collecting after its own test.
        Log.MessageLogged -= Note;
        base.Dispose();
    }

    protected static EmissionModule Burst(float count) => new() { Bursts = [new() { Count = count }] };

    protected static ParticleSystem Place(ParticleSystem system, SceneObject? parent = null, Vector3 position = default)
    {
        var emitter = new SceneObject("emitter", parent);
        emitter.Transform.LocalPosition = position;
        emitter.Add(system);
        emitter.Add<ParticleSystemRenderer>();
        return system;
    }

    protected static void Near(Vector3 expected, Vector3 found, float tolerance = 0.02f) =>
        Assert.True(Vector3.Distance(expected, found) <= tolerance, $"{found} instead of {expected}");

    /// <summary>
    /// Counts 60 frames to a second, so 0.5 plays 30.
    /// </summary>
    protected void Seconds(double seconds) => Frames((int)Math.Round(seconds * 60));

    // Other tests log on their own threads.
    void Note(LogEntry entry)
    {
        if (Environment.CurrentManagedThreadId == _thread) Logged.Add(entry.Message);
    }
}
