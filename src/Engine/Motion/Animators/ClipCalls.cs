using System.Collections.Concurrent;
using System.Reflection;

namespace Kelvarin.Engine;

/// <summary>
/// Lets animation clips call this method. It returns nothing and takes nothing, or the event's text or number. Clips can call no others.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ClipCallAttribute : Attribute;

/// <summary>The methods of each component class that clips may call.</summary>
public static class ClipCalls
{
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    delegate void Call(Component component, in ClipEvent told);

    static readonly ConcurrentDictionary<Type, Dictionary<string, Call>> _known = [];

    /// <summary>For whoever checks clips before they play.</summary>
    public static IReadOnlyCollection<string> NamesOf(Type component) => Of(component).Keys;

    /// <summary>False when the component offers no such method.</summary>
    internal static bool TryCall(Component component, in ClipEvent told)
    {
        if (!Of(component.GetType()).TryGetValue(told.Method, out var call)) return false;
        call(component, told);
        return true;
    }

    static Dictionary<string, Call> Of(Type component) => _known.GetOrAdd(component, static type =>
    {
        var calls = new Dictionary<string, Call>();
        for (var at = type; at is not null && at != typeof(Component); at = at.BaseType)
        {
            foreach (var method in at.GetMethods(Own))
                if (method.IsDefined(typeof(ClipCallAttribute))) calls.TryAdd(method.Name, Bind(method));
        }
        return calls;
    });

    static Call Bind(MethodInfo method)
    {
        var owner = method.DeclaringType!;
        var taken = method.GetParameters().Select(static parameter => parameter.ParameterType).ToArray();
        string? maker = method.ReturnType != typeof(void) ? null
            : taken.Length == 0 ? nameof(Plain)
            : taken.Length > 1 ? null
            : taken[0] == typeof(string) ? nameof(WithText)
            : taken[0] == typeof(float) ? nameof(WithNumber)
            : taken[0] == typeof(int) ? nameof(WithWholeNumber)
            : null;
        if (maker is null)
            throw new InvalidOperationException($"Clips can't call {owner.Name}.{method.Name}: it returns something, or takes more than a text or a number");
        var make = typeof(ClipCalls).GetMethod(maker, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(owner);
        return (Call)make.Invoke(null, [method])!;
    }

    static Call Plain<T>(MethodInfo method) where T : Component
    {
        var call = method.CreateDelegate<Action<T>>();
        return (Component component, in ClipEvent _) => call((T)component);
    }

    static Call WithText<T>(MethodInfo method) where T : Component
    {
        var call = method.CreateDelegate<Action<T, string>>();
        return (Component component, in ClipEvent told) => call((T)component, told.Text);
    }

    static Call WithNumber<T>(MethodInfo method) where T : Component
    {
        var call = method.CreateDelegate<Action<T, float>>();
        return (Component component, in ClipEvent told) => call((T)component, told.Number);
    }

    static Call WithWholeNumber<T>(MethodInfo method) where T : Component
    {
        var call = method.CreateDelegate<Action<T, int>>();
        return (Component component, in ClipEvent told) => call((T)component, (int)told.Number);
    }
}
