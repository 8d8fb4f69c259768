using System.Runtime.InteropServices;

namespace Kelvarin.Data.Tests;

/// <summary>Runs code that must respect the permissions of files, which root ignores.</summary>
static class PlainUser
{
    const uint Nobody = 65534;

    /// <summary>Returns what the work throws. On Linux, it runs without root's rights even if root runs the tests.</summary>
    public static Exception? Catch(Action work)
    {
        Exception? error = null;
        var thread = new Thread(() =>
        {
            // Only this thread changes, and it ends with its work.
            if (OperatingSystem.IsLinux() && Environment.IsPrivilegedProcess) _ = SetFileUser(Nobody);
            error = Record.Exception(work);
        });
        thread.Start();
        thread.Join();
        return error;
    }

    [DllImport("libc", EntryPoint = "setfsuid")]
    static extern int SetFileUser(uint user);
}
