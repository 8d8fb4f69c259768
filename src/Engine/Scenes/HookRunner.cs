/*
 * Sorts components into a list for each repeated hook their class overrides, and queues those not
 * yet started. The lists pass over a component until it has started, so StartNew must run first
 * for a new one to be called.
 */
namespace Kelvarin.Engine;

/// <summary>Calls the per-frame hooks of all running components of a world.</summary>
sealed class HookRunner
{
    readonly HookList _frame = new(Component.Frame), _late = new(Component.LateFrame), _step = new(Component.Step);
    readonly List<Component> _starting = [];

    public void Add(Component component)
    {
        if (!component.HasStarted) _starting.Add(component);
        var hooks = HookTable.Of(component);
        if ((hooks & RepeatedHooks.Frame) != 0) _frame.Add(component);
        if ((hooks & RepeatedHooks.LateFrame) != 0) _late.Add(component);
        if ((hooks & RepeatedHooks.FixedStep) != 0) _step.Add(component);
    }

    /// <summary>
    /// Leaves the starting queue alone; StartNew skips entries that are no longer running.
    /// </summary>
    public void Remove(Component component)
    {
        var hooks = HookTable.Of(component);
        if ((hooks & RepeatedHooks.Frame) != 0) _frame.Remove(component);
        if ((hooks & RepeatedHooks.LateFrame) != 0) _late.Remove(component);
        if ((hooks & RepeatedHooks.FixedStep) != 0) _step.Remove(component);
    }

    /// <summary>Calls the first-frame hooks in order of enabling, including those of components enabled meanwhile.</summary>
    public void StartNew()
    {
        // Count is reread because hooks may append. A component re-added before starting is queued
        // twice, and HasStarted rules out the second entry.
        for (int i = 0; i < _starting.Count; i++)
            if (_starting[i] is { IsRunning: true, HasStarted: false } component) component.FirstFrame();
        _starting.Clear();
    }

    public void RunStep() => _step.Run();
    public void RunFrame() => _frame.Run();
    public void RunLateFrame() => _late.Run();
}
