using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>Keeps input methods out of password fields, where they would compose too, and show the password.</summary>
static unsafe partial class InputMethods
{
    /// <summary>
    /// On Windows, takes the input method away from a window with text input. The keyboard still types, also with AltGr and dead keys. SDL
    /// brings the input method back whenever it starts text input, and when the window gets the focus.
    /// </summary>
    public static void Detach(SDL_Window* window)
    {
        var properties = SDL_GetWindowProperties(window);
        if (OperatingSystem.IsWindows())
            ImmAssociateContext(SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_WIN32_HWND_POINTER, 0), 0);
    }

    [LibraryImport("imm32")]
    private static partial nint ImmAssociateContext(nint window, nint context);
}
