namespace Kelvarin.Game;

/// <summary>The form in which the game's databases keep their values.</summary>
public static class DatabaseHelper
{
    public static KeyValueStore Create(string folderName) => new(folderName);

    public static byte[] Serialize(object? value) => Serializer.Write(value);

    /// <summary>The bytes tell their own type; a value of another one is an error.</summary>
    public static T Deserialize<T>(byte[] data) => Serializer.Read<T>(data);
}
