using System.Diagnostics;
using System.Runtime.InteropServices;
using Kelvarin.Platform;
using static Kelvarin.Platform.Xlib;

namespace Kelvarin.Tests;

/// <summary>Keys on an X server of its own, where no input method runs.</summary>
[Collection(WindowTests.Name)]
public sealed unsafe partial class X11TextInputTests(WindowFixture fixture) : IDisposable
{
    const int Shift = 1, DeadAcute = 0xfe51;

    readonly string _folder = Directory.CreateTempSubdirectory().FullName;
    readonly Process? _server = StartServer();

    static Process? StartServer()
    {
        if (!OperatingSystem.IsLinux()) return null;
        try
        {
            return Process.Start(new ProcessStartInfo("Xvfb", "-displayfd 1 -nolisten tcp") { RedirectStandardOutput = true });
        }
        catch (System.ComponentModel.Win32Exception)
        {
            return null;
        }
    }

    public void Dispose()
    {
        _server?.Kill();
        _server?.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void A_password_gets_what_the_layout_types_however_long()
    {
        Assert.SkipWhen(_server is null, "There is no virtual X server");
        Assert.NotNull(fixture.Window);
        string sentence = new('好', 40), sequences = Path.Combine(_folder, "Compose");
        File.WriteAllText(sequences, $"""<dead_acute> <e> : "é"{'\n'}<dead_acute> <s> : "{sentence}"{'\n'}""");
        SetVariable("XCOMPOSEFILE", sequences, 1);
        nint display = XOpenDisplay($":{_server.StandardOutput.ReadLine()}");
        nint window = XCreateSimpleWindow(display, XDefaultRootWindow(display), 0, 0, 9, 9, 0, 0, 0);
        // A key without a meaning on this keyboard.
        const byte spareKey = 93;
        nint accent = DeadAcute;
        XChangeKeyboardMapping(display, spareKey, 1, &accent, 1);

        using (var input = new X11TextInput(display, window))
        {
            input.Begin(isSecret: true);
            Press('a');
            Press('a', Shift);
            Press(DeadAcute);
            Press('e');
            Press(DeadAcute);
            Press('s');
            Press(0xff0d);
            // What an input method confirms only after its field was left.
            var late = new KeyEvent { Type = KeyEvent.Press, Display = display, Window = window };
            input.Take(&late);
            string typed = "";
            while (input.TryTake(out var e)) typed += e.Text;
            Assert.Equal("aAé" + sentence, typed);

            void Press(int symbol, uint state = 0)
            {
                var key = new KeyEvent { Type = KeyEvent.Press, Display = display, Window = window, Time = 1, State = state };
                key.KeyCode = symbol == DeadAcute ? spareKey : XKeysymToKeycode(display, symbol);
                input.Take(&key);
                // The end of a sequence comes back as an event of its own.
                while (XCheckMaskEvent(display, KeyEvent.Mask, &key) != 0) input.Take(&key);
            }
        }
        XCloseDisplay(display);
    }

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XOpenDisplay(string name);

    [LibraryImport("libX11.so.6")]
    private static partial nint XDefaultRootWindow(nint display);

    [LibraryImport("libX11.so.6")]
    private static partial nint XCreateSimpleWindow(
        nint display, nint parent, int x, int y, uint width, uint height, uint border, nint borderColor, nint color);

    [LibraryImport("libX11.so.6")]
    private static partial int XChangeKeyboardMapping(nint display, int first, int each, nint* symbols, int count);

    [LibraryImport("libX11.so.6")]
    private static partial byte XKeysymToKeycode(nint display, nint symbol);

    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetVariable(string name, string value, int overwrites);
}
