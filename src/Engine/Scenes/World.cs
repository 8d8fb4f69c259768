using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// One running game: its scenes, its clock and the <see cref="WorldPart"/>s that update them. It belongs to the thread that created it,
/// needs no window, and does nothing until <see cref="NextFrame"/> is called. Each test has its own.
/// </summary>
public sealed class World : IDisposable
{
    readonly MainThread _mainThread = new();
    readonly WorldLocals _locals;
    readonly World? _outerWorld = WorldLocals.Current.World;
    readonly SynchronizationContext? _outerContext = SynchronizationContext.Current;
    readonly List<WorldPart> _parts = [], _drawing = [];
    bool _isPaused, _isOver;

    static World() => Log.CurrentGame = static () => WorldLocals.Current.World;

    public World(TimeProvider? time = null)
    {
        _locals = new(this);
        Enter();
        Clock = new Clock(time ?? TimeProvider.System);
        Routines = new Routines(Clock);
        Scenes = new Scenes();
        Scenes.Activated += _ => BeginScene();
    }

    /// <summary>The world that this thread runs. Work that it has started on other threads can't use its scenes.</summary>
    public static World Current => WorldLocals.Current.World is { _mainThread.IsCurrent: true } world
        ? world
        : throw new InvalidOperationException("Scenes can only be used on the main thread");

    /// <summary>
    /// Makes this the current world, and this thread the one that runs it. Only needed where a thread has several worlds, before it uses
    /// anything of another one than last; <see cref="NextFrame"/> and <see cref="Dispose"/> do it themselves.
    /// </summary>
    public void Enter()
    {
        WorldLocals.Enter(_locals);
        _mainThread.Enter();
    }

    /// <summary>Returns to the world in which this one was created, or if that is over too, to the next one outside it.</summary>
    void Leave()
    {
        var last = this;
        while (last._outerWorld is { _isOver: true } outer) last = outer;
        WorldLocals.Enter(last._outerWorld?._locals);
        SynchronizationContext.SetSynchronizationContext(last._outerContext);
    }

    public Clock Clock { get; }
    public RandomSource Random { get; } = new();
    public Scenes Scenes { get; }

    /// <summary>Player input, fed by the window, a drive script or a test.</summary>
    public Input Input { get; } = new();

    /// <summary>Incremented when objects are added, removed, reordered, activated or deactivated.</summary>
    public int TreeVersion { get; internal set; }

    /// <summary>Rises whenever a transform moves whose world matrix has been read since its last move.</summary>
    internal int MoveVersion { get; set; }

    internal HookRunner Hooks { get; } = new();
    internal Routines Routines { get; }

    /// <summary>Set this to quit after the current frame.</summary>
    public bool WantsToQuit { get; set; }

    /// <summary>Returns the part of this type, creating it on first use.</summary>
    public T Part<T>() where T : WorldPart, new()
    {
        foreach (var part in _parts)
            if (part is T found) return found;
        return Make<T>();
    }

    /// <summary>A separate method, because its closure would otherwise make every look-up allocate.</summary>
    T Make<T>() where T : WorldPart, new()
    {
        var made = new T { World = this };
        int later = _parts.FindIndex(part => part.Order > made.Order);
        _parts.Insert(later < 0 ? _parts.Count : later, made);
        int above = _drawing.FindIndex(part => part.DrawOrder > made.DrawOrder);
        _drawing.Insert(above < 0 ? _drawing.Count : above, made);
        return made;
    }

    /// <summary>Runs one frame. An exception in a component or part aborts only that call.</summary>
    public void NextFrame()
    {
        Enter();
        Clock.NextFrame();
        Scenes.UnloadPending();
        _mainThread.Run();
        Input.BeginFrame();
        Each(static part => part.OnInput());
        Hooks.StartNew();
        while (Clock.NextStep())
        {
            Each(static part => part.OnBeforeStep());
            Hooks.RunStep();
            Routines.Run(Wait.Kind.Step);
            Each(static part => part.OnStep());
        }
        Each(static part => part.OnStepsDone());
        Hooks.RunFrame();
        Routines.Run(Wait.Kind.Frame);
        Each(static part => part.OnAnimate());
        Hooks.RunLateFrame();
        Each(static part => part.OnBeforeDraw());
        if (Routines.Run(Wait.Kind.EndOfFrame)) Each(static part => part.OnBeforeDraw());
    }

    /// <summary>Records the frame into the queue, without changing any state.</summary>
    public void Draw(DrawQueue queue)
    {
        for (int i = 0; i < _drawing.Count; i++)
        {
            try
            {
                _drawing[i].OnDraw(queue);
            }
            catch (Exception e)
            {
                Log.Exception(e, _drawing[i].GetType().Name);
            }
        }
    }

    /// <summary>Notifies all components that the window was minimized or restored.</summary>
    public void SetPaused(bool paused)
    {
        if (_isPaused == paused) return;
        _isPaused = paused;
        Everywhere(Scenes.All, paused ? Component.PauseHook : Component.ResumeHook);
    }

    /// <summary>
    /// Calls the quit hooks while everything still exists, then destroys all scenes. The persistent scene comes last in both, so that the
    /// others can still use its services.
    /// </summary>
    public void Dispose()
    {
        if (_isOver) return;
        Enter();
        _isOver = true;
        Everywhere(Scenes.All.Reverse(), Component.QuitHook);
        foreach (var scene in Scenes.All.Reverse().ToArray())
            while (scene.Objects.Count > 0) scene.Objects[^1].Destroy();
        Each(static part => part.OnDispose());
        Leave();
    }

    /// <summary>Whatever the last scene has changed for the whole world goes back to its default.</summary>
    void BeginScene()
    {
        Clock.BeginScene();
        Input.BeginScene();
        Each(static part => part.OnSceneActivated());
    }

    void Each(Action<WorldPart> call)
    {
        for (int i = 0; i < _parts.Count; i++)
        {
            var part = _parts[i];
            try
            {
                call(part);
            }
            catch (Exception e)
            {
                Log.Exception(e, part.GetType().Name);
            }
            // The call may have created parts that sort before this one; they wait for the next phase.
            while (_parts[i] != part) i++;
        }
    }

    static void Everywhere(IEnumerable<Scene> scenes, Action<Component> hook)
    {
        var components = new List<Component>();
        foreach (var scene in scenes)
            foreach (var root in scene.Objects) root.GetAllInChildren(components);
        foreach (var component in components)
            if (component is { IsAwake: true, IsDestroyed: false }) component.InvokeGuarded(hook);
    }
}
