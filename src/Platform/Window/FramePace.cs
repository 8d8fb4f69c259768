using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>
/// Holds the loop at 60 frames a second on average. Where the swap waits for the display a frame may begin a little early, so that
/// two clocks of nearly the same speed don't fight.
/// </summary>
sealed class FramePace(bool swapWaits)
{
    const ulong Period = 1_000_000_000 / 60;

    readonly ulong _lead = swapWaits ? Period / 4 : 0;
    ulong _due = SDL_GetTicksNS();

    public void Wait()
    {
        ulong now = SDL_GetTicksNS();
        if (now + _lead < _due) SDL_DelayPrecise(_due - _lead - now);
        // After a long frame the lost ones are not made up for.
        _due = Math.Max(_due, now) + Period;
    }
}
