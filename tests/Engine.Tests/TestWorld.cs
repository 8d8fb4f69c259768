namespace Kelvarin.Engine.Tests;

/// <summary>A world whose time the test moves.</summary>
public abstract class TestWorld : IDisposable
{
    readonly double _frame;

    /// <param name="frame">Seconds of a frame, unless a call tells otherwise.</param>
    protected TestWorld(double frame = 1 / 60.0)
    {
        _frame = frame;
        World = new World(Time);
    }

    protected ManualTime Time { get; } = new();
    protected World World { get; }

    public virtual void Dispose()
    {
        World.Dispose();
        GC.SuppressFinalize(this);
    }

    protected void Frames(int count = 1, double? seconds = null)
    {
        for (int i = 0; i < count; i++)
        {
            Time.Advance(seconds ?? _frame);
            World.NextFrame();
        }
    }
}
