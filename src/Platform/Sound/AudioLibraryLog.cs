using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Kelvarin.Platform;

static unsafe partial class AudioLibraryLog
{
    [LibraryImport("libasound.so.2", EntryPoint = "snd_lib_error_set_handler")]
    private static partial int SetHandler(delegate* unmanaged[Cdecl]<byte*, int, byte*, int, byte*, void> handler);

    /// <summary>
    /// On a machine without a sound device the system's libraries write a page of their own worries to the console. The game says it in
    /// one line.
    /// </summary>
    public static void Silence()
    {
        if (!OperatingSystem.IsLinux()) return;
        SDL_setenv_unsafe("PIPEWIRE_DEBUG"u8, "0"u8, overwrite: 0);
        try
        {
            SetHandler(&Ignore);
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            // Then nobody is there to complain.
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore(byte* file, int line, byte* function, int error, byte* format) { }
}
