using NetMsg.Player;

namespace Kelvarin.Game;

// Whether others see the player as free. The open screens say so, the latest counts.
partial class Player
{
    /// <summary>Of the whole process: screens stay open when players come and go.</summary>
    static readonly Stack<bool> _idles = [];

    /// <summary>What the server was told last.</summary>
    public bool LastIdle { get; private set; } = true;

    /// <summary>A screen opened that says whether the player counts as idle.</summary>
    public static void PushIdle(bool isIdle)
    {
        _idles.Push(isIdle);
        Instance?.ModifyIdle(isIdle);
    }

    /// <summary>It closed: what the one before said holds again.</summary>
    public static void PopIdle()
    {
        _idles.TryPop(out _);
        if (_idles.TryPeek(out bool isIdle)) Instance?.ModifyIdle(isIdle);
    }

    /// <summary>Tells the server when it is news.</summary>
    public void ModifyIdle(bool isIdle)
    {
        if (isIdle == LastIdle || !IsInitialized) return;
        LastIdle = isIdle;
        Gate.Send(new ChangeIdleQ(isIdle));
        DynamicCaches.Change(PlayerId, own => own.Idle = isIdle);
    }
}
