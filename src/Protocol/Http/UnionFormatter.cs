using System.Text.Json;
using System.Text.Json.Serialization;

namespace Script.AOT.JsonFormatters;

/// <summary>
/// Reads an object that is one of several kinds. It goes by position: the first value that names a kind is the tag, and the values
/// behind it belong to that kind, whatever their keys are called. An object without a known tag reads as null.
/// </summary>
public abstract class UnionFormatter<T> : JsonConverter<T> where T : class
{
    /// <summary>The kind of that name, after reading its values with <see cref="Next"/>; null when there is none.</summary>
    protected abstract T? Variant(string tag, ref Utf8JsonReader reader);

    public override T? Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        if (reader.TokenType != JsonTokenType.StartObject) throw new JsonException();
        int depth = reader.CurrentDepth;
        T? found = null;
        while (found is null && reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            reader.Read();
            found = Variant(reader.GetString() ?? throw new JsonException(), ref reader);
        }
        while (reader.TokenType != JsonTokenType.EndObject || reader.CurrentDepth != depth) reader.Read();
        return found;
    }

    /// <summary>Moves to the value of the object's next member and returns the member's name.</summary>
    protected static string Next(ref Utf8JsonReader reader)
    {
        if (!reader.Read() || reader.TokenType != JsonTokenType.PropertyName) throw new JsonException();
        string name = reader.GetString()!;
        reader.Read();
        return name;
    }

    protected static int NextInt(ref Utf8JsonReader reader)
    {
        Next(ref reader);
        return reader.GetInt32();
    }

    protected static string NextText(ref Utf8JsonReader reader)
    {
        Next(ref reader);
        return reader.GetString() ?? throw new JsonException();
    }

    public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) => throw new NotImplementedException();
}
