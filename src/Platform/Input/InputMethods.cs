using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>Keeps input methods out of password fields, where they would compose too, and show the password.</summary>
static unsafe partial class InputMethods
{
    /// <summary>
    /// On Windows and macOS, takes the input method away from a window with text input. The keyboard still types, also with AltGr and dead
    /// keys. SDL brings the input method back whenever it starts text input, and when the window gets the focus.
    /// </summary>
    public static void Detach(SDL_Window* window)
    {
        var properties = SDL_GetWindowProperties(window);
        if (OperatingSystem.IsWindows())
            ImmAssociateContext(SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_WIN32_HWND_POINTER, 0), 0);
        else if (OperatingSystem.IsMacOS())
            AllowOnlyKeyboards(SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_COCOA_WINDOW_POINTER, 0));
    }

    /// <summary>As in the system's own password fields, only keyboards with Latin letters can be chosen.</summary>
    static void AllowOnlyKeyboards(nint window)
    {
        nint pool = PushPool();
        // SDL adds the view that takes the text when it starts text input, so it is the last one.
        nint view = Send(Send(Send(window, "contentView"), "subviews"), "lastObject");
        nint latin = *(nint*)NativeLibrary.GetExport(NativeLibrary.Load(AppKit), "NSAllRomanInputSourcesLocaleIdentifier");
        nint allowed = Send(GetClass("NSArray"), "arrayWithObject:", latin);
        Send(Send(view, "inputContext"), "setAllowedInputSourceLocales:", allowed);
        PopPool(pool);
    }

    static nint Send(nint receiver, string message, nint argument = 0) => Send(receiver, GetSelector(message), argument);

    const string ObjectiveC = "/usr/lib/libobjc.A.dylib", AppKit = "/System/Library/Frameworks/AppKit.framework/AppKit";

    [LibraryImport("imm32")]
    private static partial nint ImmAssociateContext(nint window, nint context);

    [LibraryImport(ObjectiveC, EntryPoint = "objc_msgSend")]
    private static partial nint Send(nint receiver, nint selector, nint argument);

    [LibraryImport(ObjectiveC, EntryPoint = "sel_registerName", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint GetSelector(string name);

    [LibraryImport(ObjectiveC, EntryPoint = "objc_getClass", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint GetClass(string name);

    [LibraryImport(ObjectiveC, EntryPoint = "objc_autoreleasePoolPush")]
    private static partial nint PushPool();

    [LibraryImport(ObjectiveC, EntryPoint = "objc_autoreleasePoolPop")]
    private static partial void PopPool(nint pool);
}
