using NetMsg.Player;

namespace Kelvarin.Game;

// Whether other players see this one as idle. The most recently opened screen decides.
partial class Player
{
    /// <summary>Static, because screens stay open across logins.</summary>
    static readonly WorldLocal<Stack<bool>> _idles = new(() => []);

    static readonly WorldLocal<bool> _isInBusyScene = new();

    /// <summary>The value last sent to the server.</summary>
    public bool LastIdle { get; private set; } = true;

    /// <summary>Set by <see cref="BusyScene"/>. No screen that opens over it makes the player idle.</summary>
    internal static bool IsInBusyScene
    {
        set
        {
            _isInBusyScene.Value = value;
            ReportIdle();
        }
    }

    /// <summary>Call when a screen that sets the idle state opens.</summary>
    public static void PushIdle(bool isIdle)
    {
        _idles.Value.Push(isIdle);
        ReportIdle();
    }

    /// <summary>Call when that screen closes; restores the previous state.</summary>
    public static void PopIdle()
    {
        _idles.Value.TryPop(out _);
        ReportIdle();
    }

    static void ReportIdle()
    {
        if (_isInBusyScene.Value) Instance?.ModifyIdle(false);
        else if (_idles.Value.TryPeek(out bool isIdle)) Instance?.ModifyIdle(isIdle);
    }

    /// <summary>Sends the state to the server if it has changed.</summary>
    public void ModifyIdle(bool isIdle)
    {
        if (isIdle == LastIdle || !IsInitialized) return;
        LastIdle = isIdle;
        Gate.Send(new ChangeIdleQ(isIdle));
        DynamicCaches.Change(PlayerId, own => own.Idle = isIdle);
    }
}
