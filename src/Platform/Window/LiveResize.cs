using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Kelvarin.Data;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>
/// Some systems block the main loop while the window is being resized. They only send redraw events, from inside the event poll.
/// </summary>
sealed unsafe class LiveResize : IDisposable
{
    readonly Action _redraw;
    readonly int _thread = Environment.CurrentManagedThreadId;
    readonly GCHandle _self;

    public LiveResize(Action redraw)
    {
        _redraw = redraw;
        _self = GCHandle.Alloc(this);
        SDL_AddEventWatch(&Watch, GCHandle.ToIntPtr(_self));
    }

    public void Dispose()
    {
        SDL_RemoveEventWatch(&Watch, GCHandle.ToIntPtr(_self));
        _self.Free();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool Watch(nint self, SDL_Event* e)
    {
        // data1 distinguishes a live resize from an ordinary expose.
        if (e->Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && e->window.data1 == 1
            && GCHandle.FromIntPtr(self).Target is LiveResize resize && resize._thread == Environment.CurrentManagedThreadId)
        {
            try
            {
                resize._redraw();
            }
            catch (Exception problem)
            {
                Data.Log.Exception(problem, "Redrawing the window while it is dragged");
            }
        }
        return true;
    }
}
