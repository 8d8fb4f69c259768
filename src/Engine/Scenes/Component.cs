using System.Runtime.CompilerServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Behaviour attached to a <see cref="SceneObject"/>. All stored members are set before <see cref="OnWake"/>. An exception in a hook is
/// logged and doesn't affect other hooks.
/// </summary>
public abstract partial class Component : Destroyable
{
    SceneObject? _object;
    bool _isEnabled = true, _isCreated;
    List<IDisposable>? _owned;
    internal bool HasStarted;

    /// <summary>The object that this component is attached to; it never changes.</summary>
    public SceneObject Object =>
        _object ?? throw new InvalidOperationException($"{GetType().Name} was made without an object: use SceneObject.Add");

    public Transform Transform => Object.Transform;
    public World World => Object.World;

    /// <summary>True once <see cref="OnWake"/> has been called.</summary>
    public bool IsAwake { get; private set; }

    /// <summary>
    /// True between <see cref="OnEnable"/> and <see cref="OnDisable"/>: the component is enabled and its object is active in the tree.
    /// </summary>
    public bool IsRunning { get; private set; }

    /// <summary>The component's own enabled flag. A disabled component still wakes with its object.</summary>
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

    /// <summary>Called once, when the object first becomes active in the tree, even if the component is disabled.</summary>
    protected virtual void OnWake() { }

    protected virtual void OnEnable() { }

    /// <summary>Called once before the component's first frame. All objects created with it are awake by then.</summary>
    protected virtual void OnFirstFrame() { }

    /// <summary>Called before each physics step, every <see cref="Clock.FixedStep"/> seconds of game time.</summary>
    protected virtual void OnFixedStep() { }

    protected virtual void OnFrame() { }

    /// <summary>Called after all frame hooks, routines and animations of the frame.</summary>
    protected virtual void OnLateFrame() { }

    protected virtual void OnDisable() { }

    /// <summary>Called after <see cref="OnDisable"/>, and only if the component has been awake.</summary>
    protected virtual void OnDestroy() { }

    /// <summary>Called when the window is minimized, even if the component isn't running.</summary>
    protected virtual void OnMinimized() { }

    protected virtual void OnRestored() { }

    /// <summary>Called when the program quits: the last chance to save.</summary>
    protected virtual void OnQuit() { }

    public T? Get<T>() where T : class => Object.Get<T>();

    /// <summary>Starts a coroutine and runs it to its first wait. It stops when the object is deactivated or destroyed.</summary>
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
        if (this is Transform) throw new InvalidOperationException("A transform can't be destroyed without its object");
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
        // OnDisable may have destroyed it already.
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

    /// <summary>Invokes a hook and logs any exception with the component's path.</summary>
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
