using System.Runtime.InteropServices;
using Kelvarin.Data;
using Kelvarin.Engine;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>A system event; the record is only valid during the call.</summary>
public delegate void WindowEvent(in SDL_Event e);

/// <summary>
/// The game's window and main loop. Use it only from the thread that created it, which must be the process's main thread.
/// </summary>
public sealed unsafe class GameWindow : IDisposable
{
    /// <summary>Drivers crash on much larger windows instead of refusing them.</summary>
    const int LargestSide = 8192;

    readonly SDL_Window* _window;
    readonly SDL_GLContextState* _context;
    readonly FrameLimiter _pace;
    readonly LiveResize _liveResize;
    readonly DrawQueue _queue = new();
    readonly FrameComparer _comparer = new();
    Action<Screenshot>? _capture;

    /// <summary>Kept until the game has saved, because a terminal that closes may send a second signal through its shell.</summary>
    PosixSignalRegistration? _hangUp;
    int _width, _height;
    volatile bool _closed;
    bool _hasShown;

    /// <summary>Logged when the first frame is shown.</summary>
    public const string FirstFrameMessage = "The window shows its first picture";

    /// <summary>Every event of the system, in order, before the frame that follows it: keys, text, mouse, touch, devices.</summary>
    public event WindowEvent? Event;

    /// <summary>True when the window is minimised or hidden, false when it is back. Frames go on, but nothing is drawn.</summary>
    public event Action<bool>? Hidden;

    /// <summary>Opens a window of this size in the system's units; 0 means as high as the desktop has room for.</summary>
    /// <exception cref="WindowException">There is no display, or it can't draw.</exception>
    public GameWindow(int width = 0, int height = 0)
    {
        Allocator.KeepMemory();
        SDL_SetAppMetadata("Kelvarin"u8, null, "kelvarin"u8);
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        // A captured mouse should feel like the pointer.
        SDL_SetHint(SDL_HINT_MOUSE_RELATIVE_SYSTEM_SCALE, "1"u8);
        // A click that brings the window to the front also presses what it hits, as in other programs. On a Mac it doesn't.
        if (!OperatingSystem.IsMacOS()) SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        // Otherwise the screen would never lock while the game is open.
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);
        // Otherwise an unneeded library is loaded first and prints errors. Other systems may have these variables too, for X programs.
        if (OperatingSystem.IsLinux() && IsSet("DISPLAY") && !IsSet("WAYLAND_DISPLAY"))
            SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "x11"u8, SDL_HintPriority.SDL_HINT_DEFAULT);
        if (!X11TextInput.HideInputMethod(static () => SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)))
        {
            string libraries = OperatingSystem.IsLinux() ? " On Linux it also needs the X11 libraries (libX11, libXext)." : "";
            throw new WindowException($"Kelvarin needs a display and found none ({SDL_GetError()}).{libraries}");
        }

        Set(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        Set(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
        Set(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        Set(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        Set(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
        Set(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        Set(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);

        if (width <= 0 || height <= 0) (width, height) = RoomOnDesktop();
        const SDL_WindowFlags flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE
            | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        _window = SDL_CreateWindow("Kelvarin"u8, Math.Min(width, LargestSide), Math.Min(height, LargestSide), flags);
        _context = _window is null ? null : SDL_GL_CreateContext(_window);
        if (_context is null)
        {
            string reason = SDL_GetError() ?? "no reason given";
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
            throw new WindowException($"Kelvarin needs a graphics driver with OpenGL 3.3 and found none ({reason}).");
        }

        SetIcon();
        _pace = new FrameLimiter(_window);
        Renderer = new GlRenderer(GL.GetApi(name => SDL_GL_GetProcAddress(name)));
        _queue.IsSoftware = Renderer.IsSoftware;
        Fit();
        _liveResize = new LiveResize(() =>
        {
            Fit();
            Show();
        });
    }

    /// <summary>For services that need the window itself, such as text input.</summary>
    public SDL_Window* Handle => _window;

    public GlRenderer Renderer { get; }

    public bool IsHidden { get; private set; }

    /// <summary>While true, the system neither dims nor locks the screen when nobody touches the computer.</summary>
    public bool KeepsScreenOn
    {
        get => !SDL_ScreenSaverEnabled();
        set
        {
            if (value == KeepsScreenOn) return;
            if (value) SDL_DisableScreenSaver();
            else SDL_EnableScreenSaver();
        }
    }

    /// <summary>
    /// Calls <paramref name="frame"/> 60 times a second, never more, and shows what it put into the queue, until the player or
    /// <see cref="Close"/> closes the window. Ctrl+C in the terminal, closing the terminal and a system that shuts down close it too. A
    /// frame that equals the one on the screen is not drawn.
    /// </summary>
    public void Run(Action<DrawQueue> frame)
    {
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, CloseInOrder);
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, CloseInOrder);
        _hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, signal =>
        {
            signal.Cancel = true;
            Close();
        });
        bool isStill = false;
        while (!_closed)
        {
            _pace.Wait(isStill);
            isStill = !Prepare(frame) || !_comparer.NeedsDrawing(_queue) && _capture is null;
            if (!isStill) Show();
        }
    }

    /// <summary>Closes gracefully so that the game can save. A second signal terminates a hung game.</summary>
    void CloseInOrder(PosixSignalContext signal)
    {
        signal.Cancel = !_closed;
        Close();
    }

    /// <summary>Runs and draws one frame without waiting, even if it equals the last one.</summary>
    public void Step(Action<DrawQueue> frame)
    {
        _comparer.Invalidate();
        if (Prepare(frame)) Show();
    }

    /// <summary>Handles the system's events and fills the queue. Returns false if the frame would not be visible.</summary>
    bool Prepare(Action<DrawQueue> frame)
    {
        SDL_Event e;
        while (SDL_PollEvent(&e)) Take(e);
        if (_closed) return false;
        // Another window may have drawn meanwhile.
        if (SDL_GL_GetCurrentContext() != _context) SDL_GL_MakeCurrent(_window, _context);
        Fit();
        _queue.Reset();
        _queue.PixelScale = Screen.Scale;
        frame(_queue);
        // Here, because a frame that equals the last one is not drawn.
        if (_queue.Preload is { } texture) Renderer.Upload(texture);
        return !IsHidden || _capture is not null;
    }

    /// <summary>Draws what is in the queue.</summary>
    void Show()
    {
        Renderer.Draw(_queue, _width, _height);
        if (_capture is { } capture)
        {
            _capture = null;
            capture(Renderer.Read(_width, _height));
        }
        SDL_GL_SwapWindow(_window);
        if (_hasShown) return;
        _hasShown = true;
        Log.Info(FirstFrameMessage);
    }

    /// <summary>Takes a screenshot of the next drawn frame, before it is presented.</summary>
    public void Capture(Action<Screenshot> taken) => _capture += taken;

    /// <summary>In the system's units, as if the player had dragged the window's edge.</summary>
    public void Resize(int width, int height)
    {
        SDL_SetWindowSize(_window, Math.Clamp(width, 1, LargestSide), Math.Clamp(height, 1, LargestSide));
        SDL_SyncWindow(_window);
    }

    /// <summary>Ends <see cref="Run"/> after the current frame.</summary>
    public void Close() => _closed = true;

    public void Dispose()
    {
        _hangUp?.Dispose();
        _liveResize.Dispose();
        SDL_GL_DestroyContext(_context);
        SDL_DestroyWindow(_window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    void Take(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT: Close(); break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_WINDOW_HIDDEN: Hide(true); break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_SHOWN: Hide(false); break;
            // Before anybody who places something in the window hears of it.
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED: Fit(); break;
        }
        // The window was uncovered, resized or moved to another display.
        if (e.Type is >= SDL_EventType.SDL_EVENT_WINDOW_FIRST and <= SDL_EventType.SDL_EVENT_WINDOW_LAST) _comparer.Invalidate();
        Event?.Invoke(e);
    }

    void Hide(bool hidden)
    {
        if (IsHidden == hidden) return;
        IsHidden = hidden;
        Hidden?.Invoke(hidden);
    }

    void Fit()
    {
        // Quick resizes arrive as one event with an old size, so the window itself is asked.
        int width, height;
        SDL_GetWindowSizeInPixels(_window, &width, &height);
        var size = (Math.Max(width, 1), Math.Max(height, 1));
        if (size != (_width, _height)) _comparer.Invalidate();
        (_width, _height) = size;
        Screen.Fit(_width, _height, SDL_GetWindowPixelDensity(_window));
    }

    void SetIcon()
    {
        using var file = typeof(GameWindow).Assembly.GetManifestResourceStream("icon.png")!;
        byte[] png = new byte[file.Length];
        file.ReadExactly(png);
        fixed (byte* first = png)
        {
            var icon = SDL_LoadPNG_IO(SDL_IOFromConstMem((nint)first, (nuint)png.Length), true);
            if (icon is null) return;
            SDL_SetWindowIcon(_window, icon);
            SDL_DestroySurface(icon);
        }
    }

    static (int Width, int Height) RoomOnDesktop()
    {
        SDL_Rect room;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &room)) return (540, 960);
        // Some room for the title bar.
        int height = Math.Clamp(room.h * 9 / 10, 320, Screen.Height);
        // Only these heights have a whole width in the screen's ratio of 9:16. Others would leave a black row.
        height -= height % 16;
        return (height * Screen.Width / Screen.Height, height);
    }

    static bool IsSet(string variable) => !string.IsNullOrEmpty(Environment.GetEnvironmentVariable(variable));

    static void Set(SDL_GLAttr attribute, int value) => SDL_GL_SetAttribute(attribute, value);
}
