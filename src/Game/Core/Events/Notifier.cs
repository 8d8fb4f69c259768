using System.Collections.Concurrent;
using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>
/// The game's event hub; it also tracks the apps' red dots. Any thread can queue an event, and the main thread delivers one per frame to
/// the listeners of its kind.
/// </summary>
public static class Notifier
{
    const string Chime = "sound_message";

    static readonly WorldLocal<ConcurrentQueue<NotifierEvent>> _queue = new(() => new());
    static readonly WorldLocal<uint[]> _notice = new(() => new uint[(int)AppType.End]);
    static readonly WorldLocal<(INotifierEventListener Listener, NotifierEventType Mask)[]> _listeners = new(() => []);

    /// <summary>Raised when an app's red dot should be shown or hidden.</summary>
    public static event Action<AppType, bool>? NoticeChanged
    {
        add => _noticeChanged.Value += value;
        remove => _noticeChanged.Value -= value;
    }

    static readonly WorldLocal<Action<AppType, bool>?> _noticeChanged = new();

    public static void Dispatch(NotifierEvent notifierEvent) => _queue.Value.Enqueue(notifierEvent);
    public static void Dispatch(NotifierEventType type) => Dispatch(new NotifierEvent(type));

    /// <summary>Registers a listener; registering it twice has no effect.</summary>
    public static void Register(INotifierEventListener eventListener)
    {
        if (!IsRegistered(eventListener)) _listeners.Value = [.. _listeners.Value, (eventListener, eventListener.AttentionEvents)];
    }

    public static void UnRegister(INotifierEventListener eventListener)
    {
        if (IsRegistered(eventListener)) _listeners.Value = Array.FindAll(_listeners.Value, l => l.Listener != eventListener);
    }

    static bool IsRegistered(INotifierEventListener eventListener)
    {
        foreach (var (listener, _) in _listeners.Value)
            if (listener == eventListener) return true;
        return false;
    }

    /// <summary>Delivers the oldest event, newest listener first. A listener that throws doesn't affect the others.</summary>
    public static void Update()
    {
        if (!_queue.Value.TryDequeue(out var next)) return;
        // Listeners may change during delivery: new ones wait for the next event, and removed ones are skipped.
        var listeners = _listeners.Value;
        for (int i = listeners.Length - 1; i >= 0; i--)
        {
            var (listener, mask) = listeners[i];
            if ((mask & next.Type) == 0 || listeners != _listeners.Value && !IsRegistered(listener)) continue;
            try
            {
                listener.DispatchEvent(next);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{listener.GetType().Name} at the event {next.Type}");
            }
        }
    }

    /// <summary>Drops the undelivered events; called before a scene is unloaded.</summary>
    public static void Clear() => _queue.Value.Clear();

    /// <summary>Removes all listeners and red dots when the connection to the game server closes.</summary>
    public static void OnClose()
    {
        _listeners.Value = [];
        Array.Clear(_notice.Value);
    }

    public static bool CheckNotice(int cfgId) => _notice.Value[cfgId] != 0;
    public static bool CheckNotice(AppType type, int index) => (_notice.Value[(int)type] & Bit(index)) != 0;

    /// <summary>Shows the app's red dot. Each kind of news is heard once, until the player has looked at it.</summary>
    public static void SetNotice(AppType type, int index = 0)
    {
        if (!CheckNotice(type, index) && AudioManager.IsReady) AudioManager.PlayNoWait(AudioChannelType.News, Chime);
        _notice.Value[(int)type] |= Bit(index);
        _noticeChanged.Value?.Invoke(type, true);
    }

    public static void ClrNotice(AppType type, int index = 0)
    {
        _notice.Value[(int)type] &= ~Bit(index);
        if (_notice.Value[(int)type] == 0) _noticeChanged.Value?.Invoke(type, false);
    }

    public static void SetNotice(bool has, AppType type, int index = 0)
    {
        if (has) SetNotice(type, index);
        else ClrNotice(type, index);
    }

    static uint Bit(int index) => 1u << (index & 31);
}
