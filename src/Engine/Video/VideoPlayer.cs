using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Where a film is seen.</summary>
public enum VideoRenderMode
{
    /// <summary>Wherever its <see cref="VideoPlayer.Target"/> is used.</summary>
    Texture,

    /// <summary>On the <see cref="VideoPlayer.TargetRenderer"/>.</summary>
    Renderer,

    /// <summary>Behind everything that the <see cref="VideoPlayer.TargetCamera"/> sees.</summary>
    CameraFarPlane,

    /// <summary>In front of everything that the <see cref="VideoPlayer.TargetCamera"/> sees.</summary>
    CameraNearPlane,
}

/// <summary>
/// Plays a video file into a texture and its audio through a source. A video that can't be decoded ends in the next frame, so code that
/// waits for the end continues.
/// </summary>
public sealed partial class VideoPlayer : Component, IContentValidator
{
    /// <summary>Seconds that audio and video may drift apart before the video is resynchronized.</summary>
    const double Tolerance = 0.08;

    /// <summary>The longer side of the pictures when there is no <see cref="Target"/>, in pixels.</summary>
    const int OwnSize = 1280;

    static readonly Mesh _quad = MeshShapes.Quad().ToMesh("film");

    VideoFrameQueue? _frames;
    Texture? _ownTarget;
    SceneObject? _plane;
    double _time;
    int _shown;
    bool _isPaused;

    [Stored] public bool IsLooping { get; set; }

    /// <summary>Plays whenever its object is activated, if it has a <see cref="Source"/>.</summary>
    [Stored] public bool PlayOnAwake { get; set; }

    /// <summary>Skips so many seconds at the first pass; a loop begins at the start of the film.</summary>
    [Stored] public float StartTime { get; set; }

    /// <summary>2 is twice as fast, and the sound an octave higher.</summary>
    [Stored] public float PlaybackSpeed { get; set; } = 1;

    /// <summary>A change applies from the next start.</summary>
    [Stored] public VideoAspectRatio AspectRatio { get; set; }

    /// <summary>The source that plays the audio track; null for silence.</summary>
    [Stored] public AudioSource? Audio { get; set; }

    /// <summary>The video file. Setting another one stops playback.</summary>
    public string Source
    {
        get;
        set
        {
            if (field == value) return;
            Stop();
            field = value;
        }
    } = "";

    /// <summary>Changing it stops playback.</summary>
    [Stored]
    public VideoRenderMode RenderMode
    {
        get;
        set
        {
            if (field == value) return;
            Stop();
            DropTarget();
            field = value;
        }
    }

    /// <summary>Gets the pictures, in its own size. It belongs to whoever sets it. Only the mode "Texture" needs one.</summary>
    [Stored] public Texture? Target { get; set; }

    [Stored] public Renderer? TargetRenderer { get; set; }

    /// <summary>The property of the renderer's material that gets the film.</summary>
    [Stored] public string TargetProperty { get; set; } = Material.Picture;

    [Stored] public Camera? TargetCamera { get; set; }

    /// <summary>How opaque the film is on the camera's plane, from 0 to 1.</summary>
    [Stored] public float TargetCameraAlpha { get; set; } = 1;

    /// <summary>
    /// Raised after the last frame, with true, and with false if the video couldn't be decoded. A looping video raises it only in the
    /// latter case.
    /// </summary>
    public Signal<bool> Ended { get; } = new();

    public bool IsPlaying => _frames is not null && !_isPaused;

    /// <summary>Frames shown since the start; 0 while it is stopped.</summary>
    public int FramesShown => _shown;

    Texture? Screen => Target ?? _ownTarget;

    public IEnumerable<string> Validate()
    {
        if (RenderMode == VideoRenderMode.Renderer && TargetRenderer is null) yield return "has no TargetRenderer to play on";
        if (RenderMode >= VideoRenderMode.CameraFarPlane && TargetCamera is null) yield return "has no TargetCamera to play in";
    }

    /// <summary>Resumes after a pause; otherwise plays from the start.</summary>
    public void Play()
    {
        _isPaused = false;
        if (_frames is null) Begin(StartTime);
        else Audio?.Play();
    }

    public void Pause()
    {
        _isPaused = true;
        Audio?.Pause();
    }

    public void Stop()
    {
        _frames?.Dispose();
        _frames = null;
        (_time, _shown, _isPaused) = (0, 0, false);
        _plane.Live()?.Destroy();
        _plane = null;
        if (Audio.Live() is not { } audio) return;
        audio.Stop();
        audio.Clip = null;
    }

    void Begin(float start)
    {
        var screen = Screen ?? (_ownTarget = MakeTarget());
        (_time, _shown) = (0, 0);
        _frames = new VideoFrameQueue(World.Part<Videos>().Open, new(Source, screen.Width, screen.Height, AspectRatio, start));
    }

    /// <summary>Has the shape of what it will fill, so that <see cref="AspectRatio"/> can do its work.</summary>
    Texture MakeTarget()
    {
        if (RenderMode == VideoRenderMode.Texture) throw new InvalidOperationException($"{this} has no texture to play into");
        float aspect = RenderMode == VideoRenderMode.Renderer ? 16 / 9f : TargetCamera.Live()?.Aspect ?? 1;
        return new Texture("film", (int)(OwnSize * Math.Min(aspect, 1)), (int)(OwnSize / Math.Max(aspect, 1)));
    }

    protected override void OnFrame()
    {
        if (_frames is null || _isPaused) return;
        if (!IsLooping) World.Part<Videos>().KeepsScreenOn = true;
        // The clock starts with the first frame.
        if (_shown > 0) Advance();
        else if (_frames.HasFrame) StartSound();
        while (_shown <= _time * VideoFile.FrameRate && _frames.Next() is { } picture)
        {
            // Late frames are dropped.
            if (++_shown > _time * VideoFile.FrameRate || !_frames.HasFrame) Show(picture);
            _frames.Return(picture);
        }
        if (_frames.IsFinished) Finish();
    }

    void Advance()
    {
        _time += World.Clock.UnscaledDelta * Math.Max(PlaybackSpeed, 0);
        if (Audio.Live() is not { } audio) return;
        audio.Pitch = PlaybackSpeed;
        if (audio.IsPlaying && Math.Abs(audio.Position - _time) > Tolerance) _time = audio.Position;
    }

    void StartSound()
    {
        if (Audio is null || _frames!.Sound is not { } sound) return;
        (Audio.Clip, Audio.Pitch) = (sound, PlaybackSpeed);
        Audio.Play();
    }

    void Show(byte[] picture)
    {
        if (Screen is not { IsDestroyed: false } screen) return;
        picture.CopyTo(screen.Pixels, 0);
        screen.Changed(0, screen.Height);
        if (RenderMode == VideoRenderMode.Renderer) TargetRenderer.Live()?.OwnMaterial().Set(TargetProperty, screen);
        if (RenderMode >= VideoRenderMode.CameraFarPlane) ShowPlane(screen);
    }

    void ShowPlane(Texture screen)
    {
        if (TargetCamera.Live() is not { } camera) return;
        if (_plane.Live()?.Get<MeshRenderer>() is not { } plane)
        {
            bool isInFront = RenderMode == VideoRenderMode.CameraNearPlane;
            _plane = new SceneObject("film", camera.Object) { IsTransient = true, Layer = camera.Object.Layer };
            _plane.Add(new CameraPlaneController { TargetCam = camera, IsInFront = isInFront });
            plane = _plane.Add<MeshRenderer>();
            (plane.Mesh, plane.Material) = (_quad, new Material("film", "unlit"));
            // A translucent plane is drawn among the transparent things.
            plane.SortingLayer = isInFront ? "Overlay" : "Background";
            plane.Material.Set(Material.Picture, screen);
        }
        plane.Color = Color.White.WithAlpha(TargetCameraAlpha);
    }

    void Finish()
    {
        bool wasShown = _shown > 0;
        Stop();
        if (IsLooping && wasShown) Begin(0);
        else Ended.Invoke(wasShown);
    }

    protected override void OnEnable()
    {
        if (PlayOnAwake && Source.Length > 0) Play();
    }

    protected override void OnDisable() => Stop();
    protected override void OnDestroy() => DropTarget();

    void DropTarget()
    {
        _ownTarget?.Dispose();
        _ownTarget = null;
    }
}
