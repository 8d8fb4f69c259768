namespace Script.UI.Diary;

/// <summary>Something far away, which follows the camera for a share of its way.</summary>
public sealed partial class FarLayer : Component
{
    [Stored] public float Share = 0.8f;

    protected override void OnLateFrame()
    {
        if (DiaryScene.Instance is not { } scene) return;
        var place = Transform.LocalPosition;
        float way = scene.UICamera.Transform.Position.X - Object.Parent!.Transform.Position.X;
        Transform.LocalPosition = place with { X = way * Share };
    }
}
