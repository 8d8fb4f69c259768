using Kelvarin.Engine;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>The system's clipboard, shared with all other programs.</summary>
sealed class WindowClipboard : Clipboard
{
    public override string Text
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }
}
