using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>Holds the loop at 60 frames a second.</summary>
sealed unsafe class FrameLimiter
{
    const ulong Period = 1_000_000_000 / 60;

    readonly ulong _lead;
    ulong _due = SDL_GetTicksNS();

    /// <summary>Enables vsync only on a display of this refresh rate; any other rate would make frame times uneven.</summary>
    public FrameLimiter(SDL_Window* window)
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window));
        bool isOurs = mode is not null && mode->refresh_rate is > 59 and < 61;
        bool swapWaits = SDL_GL_SetSwapInterval(isOurs ? 1 : 0) && isOurs;
        // The display's clock may be a little faster than ours. Waiting for ours as well would then lose a frame now and then.
        _lead = swapWaits ? Period / 40 : 0;
    }

    /// <param name="isStill">The last frame was not drawn, so the next one needn't come to the microsecond.</param>
    public void Wait(bool isStill)
    {
        ulong now = SDL_GetTicksNS();
        if (now + _lead < _due)
        {
            // A precise wait sleeps many short times and then spins, which takes more power than a frame in which nothing moves.
            if (isStill) SDL_DelayNS(_due - _lead - now);
            else SDL_DelayPrecise(_due - _lead - now);
            _due += Period;
        }
        // After a long frame the lost ones are not made up for.
        else _due = now + Period;
    }
}
