using System.Collections;
using System.Reflection;

namespace Kelvarin.Server;

/// <summary>
/// The answer to a request that no module takes yet, or that failed: the empty reply, with the first result that doesn't mean success.
/// </summary>
static class FailureReply
{
    /// <summary>Null when the request awaits no reply.</summary>
    public static IIdUnPackable? For(IIdPackable request)
    {
        if (request is not IServerCallbackable { UnPackableId: var id }) return null;
        var reply = Router.GetRouteInfo(id)!.Factory();
        Fill(reply);
        // Most results begin with success, but not all.
        if (reply.GetType().GetField("Result") is { FieldType.IsEnum: true } result
            && $"{result.GetValue(reply)}".StartsWith("Succ", StringComparison.Ordinal))
            result.SetValue(reply, Enum.ToObject(result.FieldType, 1));
        return (IIdUnPackable)reply;
    }

    /// <summary>Gives every field that can't be absent an empty value.</summary>
    public static void Fill(object message)
    {
        var nulls = new NullabilityInfoContext();
        foreach (var field in message.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance))
        {
            bool isRecord = field.FieldType.IsAssignableTo(typeof(IPackable));
            if (field.FieldType.IsValueType
                ? !isRecord
                : field.GetValue(message) is not null || nulls.Create(field).ReadState == NullabilityState.Nullable)
            {
                continue;
            }
            object value = field.FieldType == typeof(string) ? ""
                : field.FieldType == typeof(BitArray) ? new BitArray(0)
                : Activator.CreateInstance(field.FieldType)!;
            if (isRecord) Fill(value);
            field.SetValue(message, value);
        }
    }
}
