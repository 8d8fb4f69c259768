using System.Runtime.InteropServices;

namespace Kelvarin.Platform;

/// <summary>What <see cref="X11TextInput"/> needs of libX11. Lists of names and values end with a null.</summary>
static unsafe partial class Xlib
{
    const string Library = "libX11.so.6";

    /// <summary>Xlib copies each event as if it were the largest one.</summary>
    const int EventSize = 192;

    [LibraryImport(Library)]
    public static partial nint XOpenDisplay(nint name);

    [LibraryImport(Library)]
    public static partial nint XDisplayString(nint display);

    [LibraryImport(Library)]
    public static partial int XCloseDisplay(nint display);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    public static partial nint XInternAtom(nint display, string name, int onlyIfExists);

    [LibraryImport(Library)]
    public static partial int XSendEvent(nint display, nint window, int propagates, nint mask, Message* e);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    public static partial nint XSetLocaleModifiers(string modifiers);

    [LibraryImport(Library)]
    public static partial nint XOpenIM(nint display, nint database, nint name, nint type);

    [LibraryImport(Library)]
    public static partial int XCloseIM(nint method);

    [LibraryImport(Library)]
    public static partial nint XIMOfIC(nint context);

    [LibraryImport(Library)]
    public static partial nint XSetIMValues(nint method, byte* name, Callback* value, nint end);

    [LibraryImport(Library)]
    public static partial nint XCreateIC(
        nint method, byte* name1, nint value1, byte* name2, nint value2, byte* name3, nint value3, nint end);

    [LibraryImport(Library)]
    public static partial nint XSetICValues(nint context, byte* name, nint value, nint end);

    [LibraryImport(Library)]
    public static partial nint XVaCreateNestedList(int unused, byte* name, Point* value, nint end);

    [LibraryImport(Library)]
    public static partial nint XVaCreateNestedList(
        int unused, byte* name1, Callback* value1, byte* name2, Callback* value2, byte* name3, Callback* value3, byte* name4,
        Callback* value4, nint end);

    [LibraryImport(Library)]
    public static partial void XSetICFocus(nint context);

    [LibraryImport(Library)]
    public static partial void XUnsetICFocus(nint context);

    [LibraryImport(Library)]
    public static partial nint Xutf8ResetIC(nint context);

    [LibraryImport(Library)]
    public static partial int Xutf8LookupString(nint context, KeyEvent* key, byte* text, int size, nint symbol, LookupStatus* status);

    [LibraryImport(Library)]
    public static partial int XFilterEvent(void* e, nint window);

    [LibraryImport(Library)]
    public static partial int XSync(nint display, int discardsEvents);

    [LibraryImport(Library)]
    public static partial int XCheckTypedEvent(nint display, int type, AnyEvent* e);

    [LibraryImport(Library)]
    public static partial int XCheckMaskEvent(nint display, nint mask, KeyEvent* e);

    [LibraryImport(Library)]
    public static partial int XPutBackEvent(nint display, void* e);

    [LibraryImport(Library)]
    public static partial delegate* unmanaged[Cdecl]<nint, Error*, int> XSetErrorHandler(
        delegate* unmanaged[Cdecl]<nint, Error*, int> handler);

    [LibraryImport(Library)]
    public static partial int XFree(nint data);

    public enum LookupStatus
    {
        Overflow = -1,
        Nothing = 1,
        Text,
        Symbol,
        Both,
    }

    public struct Point
    {
        public short X, Y;
    }

    public struct Callback
    {
        public nint Data;
        public delegate* unmanaged[Cdecl]<nint, nint, nint, int> Function;
    }

    [StructLayout(LayoutKind.Sequential, Size = EventSize)]
    public struct AnyEvent
    {
        public const int WindowDestroyed = 17;
    }

    [StructLayout(LayoutKind.Sequential, Size = EventSize)]
    public struct KeyEvent
    {
        public const int Press = 2, Release = 3, Mask = 3;

        public int Type;
        public nint Serial;
        public int IsSent;
        public nint Display, Window, Root, Subwindow, Time;
        public int X, Y, RootX, RootY;
        public uint State, KeyCode;
        public int IsSameScreen;
    }

    [StructLayout(LayoutKind.Sequential, Size = EventSize)]
    public struct Message
    {
        public const int Client = 33;

        /// <summary>The name of a type of values, which no property has.</summary>
        public const nint NoProperty = 31;

        public int Type;
        public nint Serial;
        public int IsSent;
        public nint Display, Window, Kind;
        public int Format;
        public nint Length, Property;
    }

    public struct Error
    {
        public const byte NoSuchWindow = 3;
        public int Type;
        public nint Display, Resource, Serial;
        public byte Code;
    }

    /// <summary>Replaces this part of the composition, counted in characters, with a text or with nothing.</summary>
    public struct CompositionChange
    {
        public int Caret, Start, Length;
        public CompositionText* Text;
    }

    public struct CompositionText
    {
        public ushort Length;

        /// <summary>One for each character.</summary>
        public nint* Styles;
        public int IsWide;
        public nint Characters;
    }

    public struct CaretMove
    {
        public const int ToPosition = 10;
        public int Position, Direction;
    }
}
