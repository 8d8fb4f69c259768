using System.Collections.Concurrent;
using System.Reflection;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Allows clips to call this method. It returns void and takes no parameter, or the event's text or number.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ClipCallAttribute : Attribute
{
    /// <summary>The build doesn't demand that a clip calls it: for hooks of a base class that only some animators use.</summary>
    public bool IsOptional { get; set; }
}

/// <summary>The methods of each component class that clips may call.</summary>
public static class ClipCalls
{
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    delegate void Call(Component component, in ClipEvent due);

    readonly record struct Method(Call Call, bool IsOptional);

    static readonly ConcurrentDictionary<Type, Dictionary<string, Method>> _known = [];

    /// <summary>Names of the methods that clips may call on a component class.</summary>
    public static IReadOnlyCollection<string> NamesOf(Type component) => Of(component).Keys;

    /// <summary>Names of the methods that some clip must call.</summary>
    public static IEnumerable<string> RequiredBy(Type component) =>
        Of(component).Where(static method => !method.Value.IsOptional).Select(static method => method.Key);

    /// <summary>Calls the event's method on every component of the player's object that has it. Exceptions are logged.</summary>
    internal static void Raise(Component player, AnimationClip clip, in ClipEvent due, bool mayBeUnheard = false)
    {
        bool isHeard = mayBeUnheard || due.IsOptional;
        var components = player.Object.Components;
        for (int i = 0; i < components.Count; i++)
        {
            try
            {
                if (!Of(components[i].GetType()).TryGetValue(due.Method, out var method)) continue;
                isHeard = true;
                method.Call(components[i], due);
            }
            catch (Exception e)
            {
                isHeard = true;
                Log.Exception(e, $"{due.Method}, called by the clip {clip} on {player.Object.Path}");
            }
            if (player.IsDestroyed) return;
        }
        if (!isHeard) Log.Warning($"The clip {clip} calls {due.Method}, which nothing on {player.Object.Path} offers");
    }

    static Dictionary<string, Method> Of(Type component) => _known.GetOrAdd(component, static type =>
    {
        var calls = new Dictionary<string, Method>();
        for (var at = type; at is not null && at != typeof(Component); at = at.BaseType)
        {
            foreach (var method in at.GetMethods(Own))
                if (method.GetCustomAttribute<ClipCallAttribute>() is { } mark)
                    calls.TryAdd(method.Name, new(Bind(method), mark.IsOptional));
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
            throw new InvalidOperationException(
                $"Clips can't call {owner.Name}.{method.Name}: it returns something, or takes more than a text or a number");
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
        return (Component component, in ClipEvent due) => call((T)component, due.Text);
    }

    static Call WithNumber<T>(MethodInfo method) where T : Component
    {
        var call = method.CreateDelegate<Action<T, float>>();
        return (Component component, in ClipEvent due) => call((T)component, due.Number);
    }

    static Call WithWholeNumber<T>(MethodInfo method) where T : Component
    {
        var call = method.CreateDelegate<Action<T, int>>();
        return (Component component, in ClipEvent due) => call((T)component, (int)due.Number);
    }
}
