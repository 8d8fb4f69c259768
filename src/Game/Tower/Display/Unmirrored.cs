namespace Script.UI.BabelTowers;

/// <summary>Keeps a bar or a text readable on an actor that turns to the left.</summary>
public sealed class Unmirrored : Component
{
    protected override void OnLateFrame()
    {
        if (Transform.Rotation != Quaternion.Identity) Transform.Rotation = Quaternion.Identity;
    }
}
