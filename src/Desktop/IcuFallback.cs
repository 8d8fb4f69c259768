using System.Runtime.InteropServices;

namespace Kelvarin.Desktop;

/// <summary>Lets the game run on Linux systems without ICU, where .NET would end it at once.</summary>
static class IcuFallback
{
    /// <summary>Call it first. Nothing here or before may use a culture, not even to format a number.</summary>
    public static void Apply()
    {
        if (OperatingSystem.IsLinux() && !IsInstalled()) AppContext.SetSwitch("System.Globalization.Invariant", true);
    }

    /// <summary>The library's name ends in its major version.</summary>
    static bool IsInstalled()
    {
        for (int version = 99; version >= 50; version--)
            if (NativeLibrary.TryLoad("libicuuc.so." + version, out _)) return true;
        return false;
    }
}
