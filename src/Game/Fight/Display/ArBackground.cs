namespace Kelvarin.Game.Fight;

/// <summary>A surface behind the fight that shows what the device's camera sees. Without a camera the city stays.</summary>
public sealed partial class ArBackground : Component
{
    /// <summary>The part of the screen's resolution that is asked of the camera.</summary>
    const int Share = 2;

    /// <summary>The sky and the city.</summary>
    [Stored] SceneObject _skySphere;

    Texture? _webCamTex;

    /// <summary>The scene's fog, which would hide the picture.</summary>
    FogData? _fog;
    MeshRenderer _surface = null!;

    DeviceCamera Device => World.Part<DeviceCamera>();

    public void Initialize()
    {
        _surface = Get<MeshRenderer>()!;
        _fog = World.Part<Cameras>().Fog;
        _webCamTex = new("camera", (int)Screen.Width / Share, (int)Screen.Height / Share);
        _surface.OwnMaterial().Set(Material.Picture, _webCamTex);
        ShowPicture(false);
    }

    /// <summary>Returns false if there is no camera.</summary>
    public bool Open() => _webCamTex is not null && Device.Start(_webCamTex);

    public void Close()
    {
        Device.Stop();
        ShowPicture(false);
    }

    protected override void OnFrame()
    {
        if (Device.IsRunning && Device.HasPicture != _surface.IsEnabled) ShowPicture(Device.HasPicture);
    }

    protected override void OnDestroy()
    {
        Device.Stop();
        _webCamTex?.Dispose();
    }

    void ShowPicture(bool isShown)
    {
        _surface.IsEnabled = isShown;
        _skySphere.IsActive = !isShown;
        World.Part<Cameras>().Fog = isShown ? null : _fog;
    }
}
