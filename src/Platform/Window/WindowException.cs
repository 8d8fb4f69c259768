using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>The window or its graphics context could not be created. The message tells the player why and what to do.</summary>
public sealed class WindowException(string message) : Exception(message)
{
    /// <summary>Shows the message in a box of the system, for players who started the game without a terminal.</summary>
    public unsafe void ShowBox() => SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, "Kelvarin", Message, null);
}
