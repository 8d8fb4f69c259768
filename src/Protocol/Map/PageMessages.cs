/*
 * Turns the JSON that the map page sends into one object per event, whose type names the event.
 * UnionFormatter finds the tag, Variant reads the values behind it, and the base class then skips
 * whatever is left of the object.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Script.AOT.JsonFormatters;

/// <summary>What the map page tells the game.</summary>
[JsonConverter(typeof(J2CMsgTypeFormatter))]
public interface IJ2CMessageType;

public sealed class PageLoadDone : IJ2CMessageType;

public sealed class CreateMapDone : IJ2CMessageType;

/// <summary>A monster was tapped.</summary>
public sealed class OnTargetClick(int id) : IJ2CMessageType
{
    public int Id { get; } = id;
}

/// <summary>A monster out of reach was tapped; the distance is in metres.</summary>
public sealed class ReqConfirmRoam(int id, float distance) : IJ2CMessageType
{
    public int Id { get; } = id;
    public float Distance { get; } = distance;
}

public sealed class J2CMsgTypeFormatter : UnionFormatter<IJ2CMessageType>
{
    protected override IJ2CMessageType? Variant(string tag, ref Utf8JsonReader reader)
    {
        switch (tag)
        {
            case "PageLoadDone": return new PageLoadDone();
            case "CreateMapDone": return new CreateMapDone();
            case "OnTargetClick": return new OnTargetClick(NextInt(ref reader));
            case "ReqConfirmRoam":
                // Values go by position, not by key: the id has to come before the distance, and
                // swapping these reads would mix them up. Next only moves to the distance, which
                // is then read as a float.
                int id = NextInt(ref reader);
                Next(ref reader);
                return new ReqConfirmRoam(id, reader.GetSingle());
            default: return null;
        }
    }
}
