using System.Reflection;
using NetMsg;
using NetWorkMsg;

namespace Kelvarin.Server;

/// <summary>
/// The answer to a request that no module takes yet, or that failed: the empty reply, with the first result that doesn't mean success.
/// </summary>
static class Refusal
{
    /// <summary>Null when the request awaits no reply.</summary>
    public static IIdUnPackable? Of(IIdPackable request)
    {
        if (request is not IServerCallbackable { UnPackableId: var id }) return null;
        var reply = Router.GetRouteInfo(id)!.Factory();
        if (reply.GetType().GetField("Result", BindingFlags.Public | BindingFlags.Instance) is { FieldType.IsEnum: true } result)
            result.SetValue(reply, Enum.ToObject(result.FieldType, 1));
        return (IIdUnPackable)reply;
    }
}
