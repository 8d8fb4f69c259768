namespace Kelvarin.Engine;

/// <summary>
/// Something that a control tells, and that code may also fire itself. Listeners come and go at any time, also while it is told:
/// changes count from the next time on. One that throws is logged and the others still hear it.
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
