using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>
/// Some systems hold the whole loop while the player drags an edge of the window. They only say that it wants to be redrawn, from
/// inside the request for events.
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
        // The first number tells a drag from a window that merely came into view.
        if (e->Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && e->window.data1 == 1
            && GCHandle.FromIntPtr(self).Target is LiveResize resize && resize._thread == Environment.CurrentManagedThreadId)
        {
            try
            {
                resize._redraw();
            }
            catch (Exception problem)
            {
                Engine.Log.Exception(problem, "Redrawing the window while it is dragged");
            }
        }
        return true;
    }
}
