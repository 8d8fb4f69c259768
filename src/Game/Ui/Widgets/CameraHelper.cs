namespace Kelvarin.Game;

/// <summary>Adjusts the camera on its object to the view's aspect ratio, so that it sees as much as at the design resolution.</summary>
public partial class CameraHelper : Component
{
    [Stored] Vector2 _referenceResolution = new(1080, 1920);

    protected override void OnWake() => Get<Camera>()!.Aspect = _referenceResolution.X / _referenceResolution.Y;
}
