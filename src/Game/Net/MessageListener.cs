namespace Auxiliary.Utils;

public delegate void Dispatcher(ModuleEnum module, uint messageTag, IUnPackable message);

/// <summary>
/// Keeps the messages of some modules until its owner takes them, one at a time. It survives scene switches and may change owners,
/// so that nothing is lost while a scene loads.
/// </summary>
public sealed class MessageListener : Component, IMessageListener
{
    readonly Queue<(ModuleEnum Module, uint Tag, IUnPackable Message)> _messages = new();
    Dispatcher? _dispatcher;

    public ModuleEnum ModuleEnum { get; private set; }

    /// <summary>While false, messages are only queued.</summary>
    public bool OpenDispatcher { get; set; }

    public static MessageListener Create(ModuleEnum moduleEnum, Dispatcher? dispatcher)
    {
        var holder = new SceneObject("MessageListener");
        holder.World.Scenes.MakePersistent(holder);
        var listener = holder.Add<MessageListener>();
        listener.Initlialize(moduleEnum, dispatcher);
        return listener;
    }

    public void Initlialize(ModuleEnum moduleEnum, Dispatcher? dispatcher)
    {
        (ModuleEnum, OpenDispatcher, _dispatcher) = (moduleEnum, true, dispatcher);
        _messages.Clear();
    }

    /// <summary>Passes the listener and its queued messages to a new owner.</summary>
    public void ReSet(Dispatcher? dispatcher) => _dispatcher = dispatcher;

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable) =>
        _messages.Enqueue((setTag, messageTag, iUnPackable));

    /// <summary>Dispatches the oldest message. The owner calls it once a frame.</summary>
    public void Dispatch()
    {
        if (OpenDispatcher && _messages.TryDequeue(out var next)) _dispatcher?.Invoke(next.Module, next.Tag, next.Message);
    }

    protected override void OnDestroy()
    {
        _dispatcher = null;
        _messages.Clear();
    }
}
