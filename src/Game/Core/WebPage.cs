using System.ComponentModel;
using System.Diagnostics;

namespace Kelvarin.Game;

/// <summary>Opens pages in the system's browser.</summary>
public static class WebPage
{
    /// <summary>The address as an http or https page, or null. Anything else could make the system start a program.</summary>
    public static Uri? Parse(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "https" or "http" ? uri : null;

    /// <summary>Returns false if the address isn't a web page, or if there is no browser.</summary>
    public static bool Open(string address) => Parse(address) is { } uri && Launch(uri.AbsoluteUri);

    /// <summary>Opens a file of the game's own, never a path from a message or a table. False if nothing can open it.</summary>
    public static bool OpenFile(string path)
    {
        // Not as an address: Windows finds no file by one with escaped letters, such as those of a Chinese user name.
        return Launch(Path.GetFullPath(path));
    }

    /// <summary>Opens the page, and tells the player if that fails.</summary>
    public static void Show(string address) => Report(Open(address));

    /// <summary>Opens a file as <see cref="OpenFile"/> does, and tells the player if that fails.</summary>
    public static void ShowFile(string path) => Report(OpenFile(path));

    static void Report(bool isOpen)
    {
        if (!isOpen) FlyTip.Refuse("这台电脑打不开网页");
    }

    static bool Launch(string target)
    {
        try
        {
            Process.Start(new ProcessStartInfo(target) { UseShellExecute = true })?.Dispose();
            return true;
        }
        catch (Win32Exception)
        {
            return false;
        }
    }
}
