using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Keeps a plane of one unit filling a camera's view, behind everything else: a backdrop, a film or the picture of the device's camera.
/// </summary>
public sealed partial class CameraPlaneController : Component
{
    /// <summary>The plane stands at this share of the far clip distance, or of the near one.</summary>
    const float FarShare = 0.95f, NearShare = 1.05f;

    /// <summary>Null means the main camera.</summary>
    [Stored] public Camera? TargetCam;

    /// <summary>In front of everything else instead.</summary>
    [Stored] public bool IsInFront;

    protected override void OnEnable() => Place();
    protected override void OnLateFrame() => Place();

    void Place()
    {
        if ((TargetCam.Live() ?? World.Part<Cameras>().Main) is not { } camera) return;
        float distance = IsInFront ? camera.NearClipPlane * NearShare : camera.FarClipPlane * FarShare;
        var center = camera.FromViewport(new(0.5f, 0.5f, distance));
        float width = 2 * Vector3.Distance(center, camera.FromViewport(new(1, 0.5f, distance)));
        float height = 2 * Vector3.Distance(center, camera.FromViewport(new(0.5f, 1, distance)));
        Transform.WorldPlace = (center, camera.Transform.Rotation, new(width, height, 1));
    }
}
