using System.Numerics;

namespace Kelvarin.Content;

/// <summary>
/// What model sources and clips agree on. Both use the units of drawings: y down, z towards the viewer. In the engine y is up and a
/// model faces +z.
/// </summary>
static class ModelConventions
{
    /// <summary>The material property that selects a face: an index of <see cref="Moods"/>.</summary>
    public const string MoodProperty = "_Mood";

    const float UnitsPerWorldUnit = 100;

    public static readonly string[] Moods = ["calm", "happy", "brave", "asleep", "hurt", "roar"];

    /// <summary>Converts a position or offset.</summary>
    public static Vector3 ToEngine(Vector3 position) => ToEngineAxes(position) / UnitsPerWorldUnit;

    /// <summary>Converts a direction or Euler angles: half a turn about z.</summary>
    public static Vector3 ToEngineAxes(Vector3 vector) => new(0 - vector.X, 0 - vector.Y, vector.Z);

    public static int MoodIndex(string name, SourceLocation place) => Array.IndexOf(Moods, name) is >= 0 and var index
        ? index
        : throw new ContentException(place, $"there is no mood \"{name}\": write {string.Join(", ", Moods)}");
}
