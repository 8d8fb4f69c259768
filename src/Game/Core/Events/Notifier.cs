using System.Collections.Concurrent;
using Kelvarin.Engine;
using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>
/// The game's event hub, and the keeper of the apps' red dots. Any thread queues an event; the main thread brings one a frame to the
/// listeners of its kind.
/// </summary>
public static class Notifier
{
    static readonly List<(INotifierEventListener Listener, NotifierEventType Mask)> _listeners = [];
    static readonly ConcurrentQueue<NotifierEvent> _queue = new();
    static readonly uint[] _notice = new uint[17];

    /// <summary>An app's dot is to be shown or hidden; the home page listens.</summary>
    public static event Action<AppType, bool>? NoticeChanged;

    public static void Dispatch(NotifierEvent notifierEvent) => _queue.Enqueue(notifierEvent);
    public static void Dispatch(NotifierEventType type) => Dispatch(new NotifierEvent(type));

    /// <summary>A listener that is registered already stays once.</summary>
    public static void Register(INotifierEventListener eventListener)
    {
        if (!_listeners.Exists(l => l.Listener == eventListener)) _listeners.Add((eventListener, eventListener.AttentionEvents));
    }

    public static void UnRegister(INotifierEventListener eventListener) => _listeners.RemoveAll(l => l.Listener == eventListener);

    /// <summary>Delivers the oldest event, to the latest listener first. A listener that throws harms none of the others.</summary>
    public static void Update()
    {
        if (!_queue.TryDequeue(out var next)) return;
        for (int i = _listeners.Count - 1; i >= 0; i--)
        {
            // Listeners come and go meanwhile.
            if (i >= _listeners.Count || (_listeners[i].Mask & next.Type) == 0) continue;
            try
            {
                _listeners[i].Listener.DispatchEvent(next);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{_listeners[i].Listener.GetType().Name} at the event {next.Type}");
            }
        }
    }

    /// <summary>Drops what is not delivered yet: before a scene goes.</summary>
    public static void Clear() => _queue.Clear();

    /// <summary>The link to the game server closed: no listener and no dot stays.</summary>
    public static void OnClose()
    {
        _listeners.Clear();
        Array.Clear(_notice);
    }

    public static bool CheckNotice(int cfgId) => _notice[cfgId] != 0;
    public static bool CheckNotice(AppType type, int index) => (_notice[(int)type] & Bit(index)) != 0;

    public static void SetNotice(AppType type, int index = 0)
    {
        _notice[(int)type] |= Bit(index);
        NoticeChanged?.Invoke(type, true);
    }

    public static void ClrNotice(AppType type, int index = 0)
    {
        _notice[(int)type] &= ~Bit(index);
        if (_notice[(int)type] == 0) NoticeChanged?.Invoke(type, false);
    }

    public static void SetNotice(bool has, AppType type, int index = 0)
    {
        if (has) SetNotice(type, index);
        else ClrNotice(type, index);
    }

    static uint Bit(int index) => 1u << (index & 31);
}
