namespace Kelvarin.Game;

/// <summary>
/// Lets the camera on its object see as much as on the screen that the scene was made for, whatever shape its own view has.
/// </summary>
public partial class CameraHelper : Component
{
    [Stored] Vector2 _referenceResolution = new(1080, 1920);

    protected override void OnWake() => Get<Camera>()!.Aspect = _referenceResolution.X / _referenceResolution.Y;
}
