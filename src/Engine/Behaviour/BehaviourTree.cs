using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Runs a behaviour tree on its object, one update a frame. See docs/behaviour.md.</summary>
public sealed partial class BehaviourTree : Component, IContentValidator
{
    BehaviourSource? _instance;
    BehaviourTask[] _tasks = [];
    IEventReceiver[] _receivers = [];
    SharedVariable[] _values = [];
    bool _areTasksAwake, _isPaused;
    int _stops;

    /// <summary>The tree that it runs. Setting another one stops the old one and forgets its variables.</summary>
    [Stored]
    public BehaviourSource? ExternalBehavior
    {
        get;
        set
        {
            Stop();
            field = value;
            (_instance, _areTasksAwake) = (null, false);
            (_tasks, _receivers, _values) = ([], [], []);
            if (IsRunning && StartWhenEnabled) Start();
        }
    }

    /// <summary>Start values for this object that replace those of the shared source.</summary>
    [Stored] public SharedVariable[] Variables { get; set; } = [];

    [Stored] public bool StartWhenEnabled { get; set; } = true;

    /// <summary>When disabled, the tree keeps its place and goes on from there; otherwise it stops and starts over.</summary>
    [Stored] public bool PauseWhenDisabled { get; set; }

    [Stored] public bool RestartWhenComplete { get; set; }

    /// <summary>Each restart gives all variables the values that they had at the tree's first update.</summary>
    [Stored] public bool ResetValuesOnRestart { get; set; }

    [Stored] public bool LogTaskChanges { get; set; }

    /// <summary>Tells several trees of one object apart; see <see cref="Find"/>.</summary>
    [Stored] public int Group { get; set; }

    public string BehaviorName => ExternalBehavior?.Name ?? "";
    public string BehaviorDescription => ExternalBehavior?.Description ?? "";

    /// <summary>The state of the tasks outside the event handlers. Handlers still answer when those have ended.</summary>
    public BehaviourStatus ExecutionStatus { get; private set; }

    /// <summary>True from <see cref="Start"/> until <see cref="Stop"/>, also while paused.</summary>
    public bool IsStarted => ExecutionStatus != BehaviourStatus.Inactive;

    internal bool IsPaused => _isPaused;

    BehaviourSource Instance => _instance ??= Instantiate();

    /// <summary>The first tree of that group on an object.</summary>
    public static BehaviourTree? Find(SceneObject owner, int group)
    {
        foreach (var component in owner.ComponentSpan)
            if (component is BehaviourTree tree && tree.Group == group) return tree;
        return null;
    }

    /// <summary>Starts the tree, or starts it over. Its first update comes after the next frame hooks.</summary>
    public void Start()
    {
        Stop();
        if (ResetValuesOnRestart && _areTasksAwake) ResetValues();
        ExecutionStatus = BehaviourStatus.Running;
    }

    /// <summary>Interrupts all running tasks and forgets pending events. A task may call it.</summary>
    public void Stop()
    {
        (ExecutionStatus, _isPaused) = (BehaviourStatus.Inactive, false);
        _stops++;
        if (_instance is not { } instance) return;
        instance.Root.Interrupt();
        foreach (var handler in instance.Handlers) handler.Interrupt();
        foreach (var receiver in _receivers)
            if (receiver is ReceivedTask received) received.IsPending = false;
    }

    /// <summary>Sets a variable. One that the source doesn't declare is added, so code can fill the same names on all its trees.</summary>
    /// <exception cref="ArgumentException">The variable has another type.</exception>
    public void SetVariable<T>(string name, T value)
    {
        var variable = Instance.FindVariable(name);
        if (variable is null) Instance.Variables.Add(variable = SharedVariable.Create<T>(name));
        variable.Set(value);
    }

    /// <exception cref="ArgumentException">The tree has no variable of that name and type.</exception>
    public T GetVariable<T>(string name) => Instance.FindVariable(name) is Shared<T> variable
        ? variable.Value
        : throw new ArgumentException($"{this} has no {typeof(T).Name} variable \"{name}\"");

    /// <summary>Runs the event's handlers inside this call. A tree that is stopped or disabled ignores events.</summary>
    public void SendEvent(string name) => Send(name, 0, false, false, false);

    /// <inheritdoc cref="SendEvent(string)"/>
    public void SendEvent<T>(string name, T argument) => Send(name, 1, argument, false, false);

    /// <inheritdoc cref="SendEvent(string)"/>
    public void SendEvent<T1, T2>(string name, T1 first, T2 second) => Send(name, 2, first, second, false);

    /// <inheritdoc cref="SendEvent(string)"/>
    public void SendEvent<T1, T2, T3>(string name, T1 first, T2 second, T3 third) => Send(name, 3, first, second, third);

    public IEnumerable<string> Validate()
    {
        if (ExternalBehavior is not { } source) yield break;
        foreach (var variable in Variables)
        {
            var declared = source.FindVariable(variable.Name);
            string hint = Spelling.Suggest(variable.Name, source.Variables.Select(other => other.Name));
            if (declared is null) yield return $"\"{source.Name}\" has no variable \"{variable.Name}\".{hint}";
            else if (declared.GetType() != variable.GetType()) yield return $"\"{variable.Name}\" is a {declared.GetType().Name}";
        }
        foreach (var task in source.Tasks)
            foreach (string fault in task.ValidateOwner(Object)) yield return $"{fault}, which {task.SourceLine} needs";
    }

    protected override void OnEnable()
    {
        World.Part<BehaviourTrees>().Running.Add(this);
        if (_isPaused) SetPaused(false);
        else if (StartWhenEnabled) Start();
    }

    protected override void OnDisable()
    {
        World.Part<BehaviourTrees>().Running.Remove(this);
        if (PauseWhenDisabled && IsStarted) SetPaused(true);
        else Stop();
    }

    protected override void OnDestroy() => Stop();

    internal void Update()
    {
        if (!IsStarted) return;
        WakeTasks();
        var instance = Instance;
        foreach (var handler in instance.Handlers)
            if (handler.IsRunning && IsRunning) handler.Tick();
        // A handler may have stopped the tree or replaced its source.
        if (!IsRunning || !IsStarted || instance != _instance) return;

        if (ExecutionStatus != BehaviourStatus.Running)
        {
            if (!RestartWhenComplete) return;
            if (ResetValuesOnRestart) ResetValues();
        }
        int stops = _stops;
        ExecutionStatus = BehaviourStatus.Running;
        var status = instance.Root.Tick();
        // A task may have stopped or restarted the tree.
        if (stops == _stops) ExecutionStatus = status;
    }

    void Send<T1, T2, T3>(string name, int count, T1 first, T2 second, T3 third)
    {
        if (!IsRunning || !IsStarted) return;
        WakeTasks();
        int stops = _stops;
        foreach (var receiver in _receivers)
        {
            // The event belongs to this run of the tree, which a handler may end.
            if (stops != _stops) return;
            if (receiver.Event != name || !receiver.IsListening) continue;
            var into = receiver.Into;
            int filled = Math.Min(count, into.Length);
            if (filled > 0) into[0].Set(first);
            if (filled > 1) into[1].Set(second);
            if (filled > 2) into[2].Set(third);
            receiver.Receive();
        }
    }

    BehaviourSource Instantiate()
    {
        var instance = _instance = ExternalBehavior?.Instantiate() ?? new BehaviourSource();
        _tasks = [.. instance.Tasks];
        _receivers = [.. _tasks.OfType<IEventReceiver>()];
        foreach (var task in _tasks) task.Attach(this);
        SetVariable(BehaviourSource.Self, Object);
        foreach (var variable in Variables)
            if (instance.FindVariable(variable.Name) is { } declared) variable.CopyTo(declared);
        return instance;
    }

    /// <summary>As late as possible, so that tasks wake with the variables that code has set after enabling the tree.</summary>
    void WakeTasks()
    {
        if (_areTasksAwake) return;
        _areTasksAwake = true;
        _values = [.. Instance.Variables.Union(_tasks.SelectMany(ValuesOf))];
        foreach (var value in _values) value.Save();
        foreach (var task in _tasks) task.Wake();
    }

    static IEnumerable<SharedVariable> ValuesOf(BehaviourTask task) =>
        StoredType.Of(task).Members.ToArray().Select(member => member.Get(task)).OfType<SharedVariable>();

    void ResetValues()
    {
        foreach (var task in _tasks) task.Reset();
        foreach (var value in _values) value.Restore();
    }

    void SetPaused(bool isPaused)
    {
        _isPaused = isPaused;
        foreach (var task in _tasks)
            if (task.IsRunning) task.Pause(isPaused);
    }
}

/// <summary>Updates all trees after the frame hooks, so that they see what their objects did in this frame.</summary>
sealed class BehaviourTrees : WorldPart
{
    public HookList Running { get; } = new(static tree => ((BehaviourTree)tree).Update());

    protected internal override PartOrder Order => PartOrder.BehaviorTrees;

    protected internal override void OnAnimate() => Running.Run();
}
