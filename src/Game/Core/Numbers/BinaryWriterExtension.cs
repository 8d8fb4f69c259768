namespace Kelvarin.Game;

/// <summary>Writes vectors and rectangles as consecutive floats.</summary>
public static class BinaryWriterExtension
{
    public static void Write(this BinaryWriter writer, Vector2 value) => WriteAll(writer, value.X, value.Y);
    public static void Write(this BinaryWriter writer, Vector3 value) => WriteAll(writer, value.X, value.Y, value.Z);
    public static void Write(this BinaryWriter writer, Vector4 value) => WriteAll(writer, value.X, value.Y, value.Z, value.W);
    public static void Write(this BinaryWriter writer, Rect value) => WriteAll(writer, value.X, value.Y, value.Width, value.Height);

    static void WriteAll(BinaryWriter writer, params ReadOnlySpan<float> values)
    {
        foreach (float value in values) writer.Write(value);
    }
}
