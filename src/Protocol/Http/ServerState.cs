/*
 * Reads the answer as either a version or a closing notice. UnionFormatter finds the tag and
 * Variant takes the one value behind it by position; null for another tag makes the base class try
 * the next member.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Script.AOT.JsonFormatters;

/// <summary>The update service's answer to a version check.</summary>
[JsonConverter(typeof(ServerStateFormatter))]
public interface IServerState;

public sealed class ServerVersion(long version) : IServerState
{
    public long Version { get; } = version;
}

/// <summary>The servers are closed; <c>Content</c> is the notice to show.</summary>
public sealed class ServerClosed(string content) : IServerState
{
    public string Content { get; } = content;
}

public sealed class ServerStateFormatter : UnionFormatter<IServerState>
{
    protected override IServerState? Variant(string tag, ref Utf8JsonReader reader)
    {
        switch (tag)
        {
            case "SV":
                // Moves to the value and ignores its key. NextInt won't do here, since the version
                // is a long and may exceed 32 bits.
                Next(ref reader);
                return new ServerVersion(reader.GetInt64());
            case "SC":
                return new ServerClosed(NextText(ref reader));
            default:
                return null;
        }
    }
}
