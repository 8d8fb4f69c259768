namespace Kelvarin.Game;

/// <summary>Timers and delays that stop with the component's object, and child look-up by index.</summary>
public static class ComponentExtension
{
    public static void AddTimer(this Component component, float second, Action action,
        bool cycle = false, TimerValueRef? valueRef = null) =>
        TimerManager.AddTimer(component.Object, second, action, cycle, valueRef);

    public static void RemoveTimer(this Component component, TimerValue value) => value.Stop();
    public static void RemoveTimer(this Component component, TimerValueRef valueRef) => valueRef.Stop();

    /// <summary><c>await this.Delay(0.5f);</c></summary>
    public static DelayAwaiter Delay(this Component component, float second, TimerValueRef? valueRef = null) =>
        new(component.Object, second, valueRef);

    /// <summary>Returns null if that child has no such component.</summary>
    public static T? GetChildComponent<T>(this Component component, int index) where T : class => component.Object.Child(index).Get<T>();

    public static T? GetChildComponent<T>(this SceneObject obj, int index) where T : class => obj.Child(index).Get<T>();
}
