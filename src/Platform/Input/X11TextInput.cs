using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using Kelvarin.Data;
using Kelvarin.Engine;
using SDL;
using static Kelvarin.Platform.Xlib;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>
/// Text input under X11. SDL's own loses long sentences, crashes after a restart of the input method, and lets it compose in passwords. So
/// the game connects to the input method (XIM) itself, and gives it the keys before SDL sees them, but only while text is typed.
/// </summary>
sealed unsafe partial class X11TextInput : IDisposable
{
    static delegate* unmanaged[Cdecl]<nint, Error*, int> OtherErrors;

    readonly nint _display, _window;
    readonly GCHandle _self;
    readonly Queue<InputEvent> _events = [];
    readonly List<(Rune Character, bool IsMarked)> _composition = [];
    int _compositionCaret;
    Point _spot;
    bool _isTyping, _isSecret;

    /// <summary>When the last key was pressed or released, in the server's milliseconds.</summary>
    nint _lastKey;

    /// <summary>The player's input method; 0 while it doesn't run.</summary>
    nint _inputMethod;

    /// <summary>Only the keyboard's layout, with dead keys and Compose: for passwords, and while the input method doesn't run.</summary>
    nint _layout;

    /// <summary>Which of the two gets the keys; 0 for neither.</summary>
    nint _current;

    public X11TextInput(nint display, nint window)
    {
        (_display, _window) = (display, window);
        _self = GCHandle.Alloc(this);
        SDL_SetX11EventHook(&TakeEvent, GCHandle.ToIntPtr(_self));
        OtherErrors = XSetErrorHandler(&TakeError);
    }

    /// <summary>Returns null if the window doesn't belong to X11.</summary>
    public static X11TextInput? For(SDL_Window* window)
    {
        var properties = SDL_GetWindowProperties(window);
        nint display = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        return display == 0 ? null : new(display, (nint)SDL_GetNumberProperty(properties, SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0));
    }

    /// <summary>
    /// Initializes SDL without the input method, or both would answer it. Other text input than X11's isn't affected, because SDL reads the
    /// variable from its own copy of the environment.
    /// </summary>
    public static bool HideInputMethod(Func<SDLBool> initialize)
    {
        if (!OperatingSystem.IsLinux()) return initialize();
        SetVariable("XMODIFIERS", "@im=hidden", 1);
        bool succeeded = initialize();
        if (Environment.GetEnvironmentVariable("XMODIFIERS") is { } method) SetVariable("XMODIFIERS", method, 1);
        else RemoveVariable("XMODIFIERS");
        return succeeded;
    }

    public void Dispose()
    {
        End();
        using var limit = LimitWait();
        SDL_SetX11EventHook(null, 0);
        XSetErrorHandler(OtherErrors);
        if (_inputMethod != 0) XCloseIM(XIMOfIC(_inputMethod));
        if (_layout != 0) XCloseIM(XIMOfIC(_layout));
        _self.Free();
    }

    /// <summary>Each of SDL's user events stands for one of these, which keeps them in order with its other events.</summary>
    public bool TryTake(out InputEvent typed) => _events.TryDequeue(out typed);

    public void Begin(bool isSecret)
    {
        if (_isTyping) return;
        using var limit = LimitWait();
        (_isTyping, _isSecret) = (true, isSecret);
        Connect();
        // If the input method has returned a key since the last field was left, Xlib takes the next one for it. That shouldn't be a letter.
        var none = new KeyEvent { Type = KeyEvent.Release, Display = _display, Window = _window };
        XFilterEvent(&none, 0);
    }

    /// <summary>Drops what isn't confirmed.</summary>
    public void End()
    {
        if (!_isTyping) return;
        using var limit = LimitWait();
        _isTyping = false;
        _composition.Clear();
        if (_current == 0) return;
        XFree(Xutf8ResetIC(_current));
        if (_current == _inputMethod) TakeKeysBack();
        if (_current != 0) XUnsetICFocus(_current);
        _current = 0;
    }

    /// <summary>
    /// A busy input method may still have keys that it won't use. It returns each one only after Xlib has filtered the one before, which
    /// works while it has the focus. Later they would reach the next text that is composed, and Enter might send it.
    /// </summary>
    void TakeKeysBack()
    {
        var returned = new Stack<KeyEvent>();
        KeyEvent key;
        while (XCheckMaskEvent(_display, KeyEvent.Mask, &key) != 0)
        {
            using var limit = LimitWait();
            bool isLast = _current == 0 || IsNew(&key);
            // After a restart, the new input method gets the keys that the old one has returned, and returns them again.
            if (isLast || XFilterEvent(&key, 0) == 0) returned.Push(key);
            if (isLast) break;
            // Waits until the input method has sent the next one.
            XFree(Xutf8ResetIC(_current));
        }
        while (returned.TryPop(out key)) XPutBackEvent(_display, &key);
    }

    bool IsNew(KeyEvent* key) => (int)(key->Time - _lastKey) > 0;

    /// <summary>Where the candidate list opens, in the window's coordinates.</summary>
    public void Place(int x, int y)
    {
        if ((_spot.X, _spot.Y) == (x, y)) return;
        _spot = new() { X = (short)x, Y = (short)y };
        SendPlace();
    }

    /// <summary>Repeats the place after the window has moved: the input method only remembers where it was on the screen.</summary>
    public void SendPlace()
    {
        using var limit = LimitWait();
        if (_current == 0) return;
        fixed (Point* spot = &_spot)
        {
            nint attributes = XVaCreateNestedList(0, Name("spotLocation"u8), spot, 0);
            XSetICValues(_current, Name("preeditAttributes"u8), attributes, 0);
            XFree(attributes);
        }
    }

    /// <summary>
    /// An input method can crash or freeze at any moment, and Xlib waits forever for its answer. So this runs before each use: it notices a
    /// crash, and the returned timer ends a wait of more than two seconds.
    /// </summary>
    Timer LimitWait()
    {
        const int longestWait = 2000;
        var limit = new Timer(EndWait, null, longestWait, longestWait);
        if (_inputMethod == 0) return limit;
        AnyEvent e;
        XSync(_display, 0);
        if (XCheckTypedEvent(_display, AnyEvent.WindowDestroyed, &e) != 0 && XFilterEvent(&e, 0) == 0) XPutBackEvent(_display, &e);
        return limit;
    }

    /// <summary>Xlib gives up when it gets an answer without content. The game's own connection is busy with the wait.</summary>
    void EndWait(object? unused)
    {
        nint display = XOpenDisplay(XDisplayString(_display));
        if (display == 0) return;
        nint kind = XInternAtom(display, "_XIM_PROTOCOL", 0);
        var answer = new Message { Type = Message.Client, Window = _window, Kind = kind, Format = 32, Property = Message.NoProperty };
        XSendEvent(display, _window, 0, 0, &answer);
        XCloseDisplay(display);
    }

    /// <summary>Chooses who gets the keys. The input method may have been started, or restarted, since the last one.</summary>
    void Connect()
    {
        if (!_isSecret && _inputMethod == 0) _inputMethod = Open("");
        nint next = _isSecret ? 0 : _inputMethod;
        if (next == 0) next = _layout != 0 ? _layout : _layout = Open("@im=none");
        if (next == _current || next == 0) return;
        if (_current != 0) XUnsetICFocus(_current);
        _current = next;
        XSetICFocus(next);
        SendPlace();
    }

    /// <summary>Returns an input context, or 0 if there is no such input method.</summary>
    nint Open(string modifiers)
    {
        // The context keeps the encoding that is set now.
        const int encoding = 0;
        string? before = SetLocale(encoding, null);
        if (SetLocale(encoding, "")?.Replace("-", "").EndsWith("utf8", StringComparison.OrdinalIgnoreCase) != true)
            SetLocale(encoding, "C.UTF-8");
        XSetLocaleModifiers(modifiers);
        nint method = XOpenIM(_display, 0, 0, 0);
        SetLocale(encoding, before);
        if (method == 0) return 0;

        nint context = CreateContext(method);
        if (context == 0) XCloseIM(method);
        return context;
    }

    nint CreateContext(nint method)
    {
        const nint drawnByGame = 0x0202, drawnByMethod = 0x0408;
        nint self = GCHandle.ToIntPtr(_self);
        var gone = new Callback { Data = self, Function = &ForgetMethod };
        XSetIMValues(method, Name("destroyCallback"u8), &gone, 0);

        var reset = new Callback { Data = self, Function = &ResetComposition };
        var draw = new Callback { Data = self, Function = &DrawComposition };
        var move = new Callback { Data = self, Function = &MoveCaret };
        nint attributes = XVaCreateNestedList(
            0, Name("preeditStartCallback"u8), &reset, Name("preeditDrawCallback"u8), &draw, Name("preeditCaretCallback"u8), &move,
            Name("preeditDoneCallback"u8), &reset, 0);
        nint context = XCreateIC(
            method, Name("inputStyle"u8), drawnByGame, Name("clientWindow"u8), _window, Name("preeditAttributes"u8), attributes, 0);
        XFree(attributes);
        if (context != 0) return context;
        return XCreateIC(method, Name("inputStyle"u8), drawnByMethod, Name("clientWindow"u8), _window, null, 0, 0);
    }

    /// <summary>Returns whether SDL should see the key too.</summary>
    internal bool Take(KeyEvent* key)
    {
        if (!_isTyping || key->Window != _window) return true;
        using var limit = LimitWait();
        if (IsNew(key)) _lastKey = key->Time;
        if (key->Type == KeyEvent.Press) Connect();
        if (XFilterEvent(key, 0) != 0) return false;
        // The input method has confirmed this only after its field was left. Xlib would crash when it looks for the text in the layout.
        if (key->KeyCode == 0 && key->Time == 0 && _current != _inputMethod) return false;
        if (key->Type == KeyEvent.Press && TextOf(key) is { Length: > 0 } text && !char.IsControl(text[0])) Send(InputEvent.Typed(text));
        return true;
    }

    string TextOf(KeyEvent* key)
    {
        // Shortcuts type nothing. What the input method has confirmed comes without a key.
        bool isShortcut = key->KeyCode != 0 && (SDL_GetModState() & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_ALT)) != 0;
        if (isShortcut || _current == 0) return "";
        byte[] buffer = new byte[64];
        while (true)
        {
            LookupStatus status;
            int length;
            fixed (byte* first = buffer) length = Xutf8LookupString(_current, key, first, buffer.Length, 0, &status);
            if (status == LookupStatus.Overflow) buffer = new byte[length];
            else return status is LookupStatus.Text or LookupStatus.Both ? Encoding.UTF8.GetString(buffer, 0, length) : "";
        }
    }

    void Send(in InputEvent typed)
    {
        _events.Enqueue(typed);
        var place = new SDL_Event { user = new() { type = (uint)SDL_EventType.SDL_EVENT_USER } };
        SDL_PushEvent(&place);
    }

    void Draw(CompositionChange* change)
    {
        const nint reversed = 1, highlighted = 4;
        int start = Math.Clamp(change->Start, 0, _composition.Count);
        _composition.RemoveRange(start, Math.Clamp(change->Length, 0, _composition.Count - start));
        if (change->Text is not null)
        {
            nint* style = change->Text->Styles;
            foreach (var character in (Marshal.PtrToStringUTF8(change->Text->Characters) ?? "").EnumerateRunes())
                _composition.Insert(start++, (character, (*style++ & (reversed | highlighted)) != 0));
        }
        _compositionCaret = change->Caret;
        SendComposition();
    }

    void SendComposition()
    {
        string text = string.Concat(_composition.Select(static part => part.Character));
        int mark = _composition.FindIndex(static part => part.IsMarked);
        int length = _composition.Skip(mark).TakeWhile(static part => part.IsMarked).Count();
        Send(WindowInput.Composing(text, mark < 0 ? _compositionCaret : mark, length));
    }

    void DropComposition()
    {
        _composition.Clear();
        SendComposition();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool TakeEvent(nint self, nint e) => ((KeyEvent*)e)->Type is not (KeyEvent.Press or KeyEvent.Release) || TakeKey(self, e);

    static bool TakeKey(nint self, nint key)
    {
        bool isForSdl = true;
        Call(self, input => isForSdl = input.Take((KeyEvent*)key));
        return isForSdl;
    }

    /// <summary>By default, Xlib ends the game when it writes to an input method that has just crashed.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int TakeError(nint display, Error* error) => error->Code == Error.NoSuchWindow ? 0 : OtherErrors(display, error);

    /// <summary>A composition starts and ends empty. Returns that it may have any length.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int ResetComposition(nint context, nint self, nint unused)
    {
        Call(self, static input => input.DropComposition());
        return -1;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int DrawComposition(nint context, nint self, nint change) => Call(self, input => input.Draw((CompositionChange*)change));

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int MoveCaret(nint context, nint self, nint move) => Call(self, input =>
    {
        if (((CaretMove*)move)->Direction != CaretMove.ToPosition) return;
        input._compositionCaret = ((CaretMove*)move)->Position;
        input.SendComposition();
    });

    /// <summary>The input method has ended. Its context is freed after this call.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int ForgetMethod(nint method, nint self, nint unused) => Call(self, static input =>
    {
        if (input._current == input._inputMethod) input._current = 0;
        input._inputMethod = 0;
        input.DropComposition();
    });

    /// <summary>An exception must not reach the library.</summary>
    static int Call(nint self, Action<X11TextInput> action)
    {
        try
        {
            action((X11TextInput)GCHandle.FromIntPtr(self).Target!);
        }
        catch (Exception problem)
        {
            Log.Exception(problem, "Text input");
        }
        return 0;
    }

    /// <summary>Literals never move.</summary>
    static byte* Name(ReadOnlySpan<byte> literal) => (byte*)Unsafe.AsPointer(in MemoryMarshal.GetReference(literal));

    static string? SetLocale(int category, string? locale) => Marshal.PtrToStringUTF8(SetNativeLocale(category, locale));

    [LibraryImport("libc", EntryPoint = "setlocale", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint SetNativeLocale(int category, string? locale);

    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetVariable(string name, string value, int overwrites);

    [LibraryImport("libc", EntryPoint = "unsetenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int RemoveVariable(string name);
}
