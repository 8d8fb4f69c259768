namespace Kelvarin.Game;

/// <summary>Creates the game's databases and serializes their values.</summary>
public static class DatabaseHelper
{
    public static byte[] Serialize(object? value) => Serializer.Write(value);

    /// <summary>Deserializes a value; throws if it isn't a T.</summary>
    public static T Deserialize<T>(byte[] data) => Serializer.Read<T>(data);
}
