using System.Runtime.CompilerServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A piece of behaviour on a <see cref="SceneObject"/>. All stored members are in place before <see cref="OnWake"/>.
/// A hook that throws is logged and ends there; the next one runs as if nothing had happened.
/// </summary>
public abstract partial class Component : Destroyable
{
    SceneObject? _object;
    bool _isEnabled = true, _isCreated;
    List<IDisposable>? _owned;
    internal bool HasStarted;

    /// <summary>The object this component belongs to, for good.</summary>
    public SceneObject Object =>
        _object ?? throw new InvalidOperationException($"{GetType().Name} was made without an object: use SceneObject.Add");

    public Transform Transform => Object.Transform;
    public World World => Object.World;

    /// <summary>Has had its wake hook.</summary>
    public bool IsAwake { get; private set; }

    /// <summary>Between its enable and its disable hook: switched on, on an object that is active in the tree.</summary>
    public bool IsRunning { get; private set; }

    /// <summary>Its own switch. One that is off still wakes with its object.</summary>
    [Stored]
    public bool IsEnabled
    {
        get => _isEnabled;
        set
        {
            if (_isEnabled == value || IsDestroyed) return;
            _isEnabled = value;
            if (value && IsAwake && Object.IsActivated) StartRunning();
            else if (!value) StopRunning();
        }
    }

    /// <summary>
    /// Called once for every component of a new copy or scene, active or not, before any of them wakes. Find children and add click
    /// handlers here: the component can then be filled with data while it is still hidden.
    /// </summary>
    protected virtual void OnCreate() { }

    /// <summary>Once, when the object is first active in the tree; also for a component that is switched off.</summary>
    protected virtual void OnWake() { }

    protected virtual void OnEnable() { }

    /// <summary>Once, before the first frame in which the component runs; everything that came with it is awake by then.</summary>
    protected virtual void OnFirstFrame() { }

    /// <summary>Before each step of the physics, <see cref="Clock.FixedStep"/> seconds of game time apart.</summary>
    protected virtual void OnFixedStep() { }

    protected virtual void OnFrame() { }

    /// <summary>After all frame hooks, routines and animations of the frame.</summary>
    protected virtual void OnLateFrame() { }

    protected virtual void OnDisable() { }

    /// <summary>Comes after the disable hook, and only to a component that has been awake.</summary>
    protected virtual void OnDestroy() { }

    /// <summary>The window was minimised; also comes to components that are not running.</summary>
    protected virtual void OnMinimized() { }

    protected virtual void OnRestored() { }

    /// <summary>The program ends: the last moment to save.</summary>
    protected virtual void OnQuit() { }

    public T? Get<T>() where T : class => Object.Get<T>();

    /// <summary>
    /// Plays a routine frame by frame until it ends, is stopped, or the object is deactivated or destroyed.
    /// It runs up to its first wait at once.
    /// </summary>
    public Routine Run(IEnumerator<Wait> routine) => World.Routines.Start(this, routine);

    public void StopRoutines() => World.Routines.StopAll(this);

    /// <summary>Disposes <paramref name="resource"/> when this component is destroyed, even if it never woke, and returns it.</summary>
    public T Own<T>(T resource) where T : IDisposable
    {
        if (IsDestroyed) resource.Dispose();
        else (_owned ??= []).Add(resource);
        return resource;
    }

    public void Destroy()
    {
        if (IsDestroyed) return;
        if (this is Transform) throw new InvalidOperationException("A transform goes only with its object");
        Object.Remove(this);
        End();
    }

    internal virtual void Attach(SceneObject owner) => _object = owner;

    internal void Create()
    {
        if (_isCreated || IsDestroyed) return;
        _isCreated = true;
        InvokeGuarded(static c => c.OnCreate());
    }

    /// <summary>Comes after the disable hook, and also to a component that was switched off before. Must not throw.</summary>
    internal virtual void OnObjectDeactivated() { }

    internal void Wake()
    {
        if (!_isCreated) Object.RunCreateHooks();
        if (!IsAwake && !IsDestroyed)
        {
            IsAwake = true;
            if (this is ISubscriber) InvokeGuarded(static c => ((ISubscriber)c).Subscribe());
            InvokeGuarded(static c => c.OnWake());
        }
        if (_isEnabled && !IsDestroyed && Object.IsActivated) StartRunning();
    }

    void StartRunning()
    {
        if (IsRunning) return;
        IsRunning = true;
        World.Hooks.Add(this);
        InvokeGuarded(static c => c.OnEnable());
    }

    internal void StopRunning()
    {
        if (!IsRunning) return;
        IsRunning = false;
        World.Hooks.Remove(this);
        InvokeGuarded(static c => c.OnDisable());
    }

    internal void End()
    {
        if (IsDestroyed) return;
        StopRunning();
        StopRoutines();
        // Its disable hook may have ended it already.
        if (IsDestroyed) return;
        IsDestroyed = true;
        if (IsAwake) InvokeGuarded(static c => c.OnDestroy());
        if (IsAwake && this is ISubscriber) InvokeGuarded(static c => ((ISubscriber)c).Unsubscribe());
        if (_owned is not null) InvokeGuarded(static c => c._owned!.ForEach(resource => resource.Dispose()));
    }

    internal void FirstFrame()
    {
        HasStarted = true;
        InvokeGuarded(static c => c.OnFirstFrame());
    }

    internal static readonly Action<Component> Frame = static c => c.OnFrame();
    internal static readonly Action<Component> LateFrame = static c => c.OnLateFrame();
    internal static readonly Action<Component> Step = static c => c.OnFixedStep();
    internal static readonly Action<Component> PauseHook = static c => c.OnMinimized();
    internal static readonly Action<Component> ResumeHook = static c => c.OnRestored();
    internal static readonly Action<Component> QuitHook = static c => c.OnQuit();

    /// <summary>Runs one hook; what it throws is logged with the component's place in the tree.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    internal void InvokeGuarded(Action<Component> hook)
    {
        try
        {
            hook(this);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"{GetType().Name} on {Object.Path}");
        }
    }

    public override string ToString() => $"{GetType().Name} on {_object?.Path ?? "no object"}";
}
