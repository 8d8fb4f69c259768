namespace Kelvarin.Game;

/// <summary>Creates the game's databases and serializes their values.</summary>
public static class DatabaseHelper
{
    public static KeyValueStore Create(string folderName, bool isArchive = false) => new(folderName, isArchive: isArchive);

    public static byte[] Serialize(object? value) => Serializer.Write(value);

    /// <summary>Deserializes a value; throws if it isn't a T.</summary>
    public static T Deserialize<T>(byte[] data) => Serializer.Read<T>(data);
}
