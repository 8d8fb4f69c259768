namespace Script.UI.BabelTowers;

static class TowerExtensions
{
    /// <summary>Gives the object the tag and the layer of that name.</summary>
    public static void Classify(this SceneObject obj, string name) => (obj.Tag, obj.Layer) = (name, Layers.Named(name));

    /// <summary>The unit vector; zero stays zero.</summary>
    public static Vector2 Normalized(this Vector2 vector) => vector.LengthSquared() > 1e-12f ? Vector2.Normalize(vector) : default;

    /// <summary>The rotation about z that turns the x axis into this direction.</summary>
    public static Quaternion ToRotation(this Vector2 direction) =>
        Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.Atan2(direction.Y, direction.X));
}
