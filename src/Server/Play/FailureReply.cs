using System.Collections;
using System.Reflection;

namespace Kelvarin.Server;

/// <summary>
/// Builds the reply to a request that failed or has no handler: an empty reply whose result is the first non-success value.
/// </summary>
static class FailureReply
{
    /// <summary>Returns null if the request expects no reply.</summary>
    public static IIdUnPackable? For(IIdPackable request)
    {
        if (request is not IServerCallbackable { UnPackableId: var id }) return null;
        var reply = Router.GetRouteInfo(id)!.Factory();
        Fill(reply);
        // Success is the first value of most result enums, but not of all.
        if (reply.GetType().GetField("Result") is { FieldType.IsEnum: true } result
            && $"{result.GetValue(reply)}".StartsWith("Succ", StringComparison.Ordinal))
            result.SetValue(reply, Enum.ToObject(result.FieldType, 1));
        return (IIdUnPackable)reply;
    }

    /// <summary>Gives every non-nullable field an empty value.</summary>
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
