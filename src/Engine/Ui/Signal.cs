using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// An event that code may also invoke from outside. Listeners added or removed during an invocation take effect from the next one. A
/// listener that throws is logged, and the others are still called.
/// </summary>
public sealed class Signal
{
    Action[] _listeners = [];

    public int Count => _listeners.Length;
    public void Add(Action listener) => _listeners = [.. _listeners, listener];
    public void Remove(Action listener) => _listeners = Listeners.Without(_listeners, listener);
    public void Clear() => _listeners = [];

    public void Invoke()
    {
        foreach (var listener in _listeners)
        {
            try
            {
                listener();
            }
            catch (Exception e)
            {
                Log.Exception(e, Listeners.Name(listener));
            }
        }
    }
}

/// <inheritdoc cref="Signal"/>
public sealed class Signal<T>
{
    Action<T>[] _listeners = [];

    public int Count => _listeners.Length;
    public void Add(Action<T> listener) => _listeners = [.. _listeners, listener];
    public void Remove(Action<T> listener) => _listeners = Listeners.Without(_listeners, listener);
    public void Clear() => _listeners = [];

    public void Invoke(T value)
    {
        foreach (var listener in _listeners)
        {
            try
            {
                listener(value);
            }
            catch (Exception e)
            {
                Log.Exception(e, Listeners.Name(listener));
            }
        }
    }
}

static class Listeners
{
    public static T[] Without<T>(T[] listeners, T listener) where T : Delegate
    {
        int index = Array.IndexOf(listeners, listener);
        return index < 0 ? listeners : [.. listeners[..index], .. listeners[(index + 1)..]];
    }

    public static string Name(Delegate listener) => $"{listener.Method.DeclaringType?.Name}.{listener.Method.Name}";
}
