using System.Collections.Concurrent;
using System.Reflection;

namespace Kelvarin.Engine;

/// <summary>The per-frame hooks. A component that overrides none of them costs nothing per frame.</summary>
[Flags]
enum RepeatedHooks
{
    None = 0,
    Frame = 1,
    LateFrame = 2,
    FixedStep = 4,
}

static class HookTable
{
    static readonly ConcurrentDictionary<Type, RepeatedHooks> _known = [];

    /// <summary>Which repeated hooks a component's class (or one of its bases) overrides.</summary>
    public static RepeatedHooks Of(Component component) => _known.GetOrAdd(component.GetType(), static type =>
        (Overrides(type, "OnFrame") ? RepeatedHooks.Frame : 0) |
        (Overrides(type, "OnLateFrame") ? RepeatedHooks.LateFrame : 0) |
        (Overrides(type, "OnFixedStep") ? RepeatedHooks.FixedStep : 0));

    static bool Overrides(Type type, string hook) =>
        type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic, [])!.DeclaringType != typeof(Component);
}

/// <summary>
/// The components subscribed to one per-frame hook, in order of enabling. The list may change during a run; components added then are first
/// called in the next run.
/// </summary>
sealed class HookList(Action<Component> hook)
{
    readonly List<Component?> _components = [];
    readonly Dictionary<Component, int> _places = [];
    bool _running, _hasHoles;

    public void Add(Component component)
    {
        _places[component] = _components.Count;
        _components.Add(component);
    }

    public void Remove(Component component)
    {
        if (!_places.Remove(component, out int place)) return;
        _components[place] = null;
        _hasHoles = true;
    }

    public void Run()
    {
        if (_running) return;
        _running = true;
        for (int i = 0, count = _components.Count; i < count; i++)
            if (_components[i] is { HasStarted: true } component) component.InvokeGuarded(hook);
        _running = false;
        if (_hasHoles) CloseHoles();
    }

    void CloseHoles()
    {
        _hasHoles = false;
        int end = 0;
        for (int i = 0; i < _components.Count; i++)
        {
            if (_components[i] is not { } component) continue;
            _places[component] = end;
            _components[end++] = component;
        }
        _components.RemoveRange(end, _components.Count - end);
    }
}
