namespace Kelvarin.Engine;

/// <summary>Streams the machine's camera into a texture. Without a camera, or without the right to use it, there is no picture.</summary>
public sealed class DeviceCamera : WorldPart
{
    Texture? _target;

    /// <summary>Set by the platform, or by a script. A running stream goes on with the new source.</summary>
    public CameraSource Source
    {
        get;
        set
        {
            var target = _target;
            Stop();
            field = value;
            if (target is not null) Start(target);
        }
    } = new();

    public bool IsRunning => _target is not null;

    /// <summary>True from the first frame that has arrived since <see cref="Start"/>.</summary>
    public bool HasPicture { get; private set; }

    /// <summary>Opens the camera in place of a running stream. Frames are scaled and cropped to fill the target.</summary>
    /// <param name="target">A colour texture that the caller owns. Disposing it stops the stream.</param>
    /// <returns>False if there is no camera.</returns>
    public bool Start(Texture target)
    {
        if (target.Format != TextureFormat.Color) throw new ArgumentException($"{target.Name} is not a colour texture");
        Stop();
        _target = target;
        return Source.Open(target.Width, target.Height);
    }

    /// <summary>Closes the camera. The target keeps its last frame.</summary>
    public void Stop()
    {
        if (_target is null) return;
        Source.Close();
        _target = null;
        HasPicture = false;
    }

    protected internal override void OnInput()
    {
        if (_target is { IsDestroyed: true }) Stop();
        if (_target is not null && Source.Read(_target)) HasPicture = true;
    }

    protected internal override void OnDispose() => Stop();
}
