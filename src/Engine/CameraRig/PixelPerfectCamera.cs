using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Makes each pixel of the art a whole number of window pixels, for the orthographic <see cref="Camera"/> on its object. It decides the
/// camera's size and rectangle, also over a <see cref="CameraBrain"/>, and draws from the nearest pixel.
/// </summary>
public sealed partial class PixelPerfectCamera : CameraEffect
{
    RenderTexture? _sharp;
    (float Size, Rect Rect) _own;

    /// <summary>The view's size in pixels of the art.</summary>
    Vector2 _artSize = Vector2.One;

    /// <summary>Pixels of the art in one world unit.</summary>
    [Stored] public int AssetsPPU { get; set; } = 100;

    /// <summary>The pixels of art that shall be seen across. The zoom is the largest whole one at which they fit.</summary>
    [Stored] public int RefResolutionX { get; set; } = 270;

    [Stored] public int RefResolutionY { get; set; } = 480;

    /// <summary>Draws at the art's resolution and enlarges the picture, so that turned and scaled sprites stay on its grid too.</summary>
    [Stored] public bool UpscaleRT { get; set; }

    /// <summary>Draws sprites on the nearest pixel of the art. Their objects don't move.</summary>
    [Stored] public bool PixelSnapping { get; set; }

    /// <summary>Shows no more than the reference resolution across, with bars at the sides.</summary>
    [Stored] public bool CropFrameX { get; set; }

    [Stored] public bool CropFrameY { get; set; }

    /// <summary>With both crops: enlarges the frame until it touches the edges, though the zoom is then no whole number.</summary>
    [Stored] public bool StretchFill { get; set; }

    /// <summary>Window pixels for one pixel of the art.</summary>
    public int PixelRatio { get; private set; } = 1;

    float PixelsPerUnit => Math.Max(AssetsPPU, 1);

    protected internal override Vector2? SceneSize => _artSize;

    protected internal override bool IsNeeded(DrawQueue queue) => UpscaleRT;

    protected internal override void Apply(DrawQueue queue, RenderTexture source, in View destination)
    {
        if (_sharp is null || (_sharp.Width, _sharp.Height) != (source.Width, source.Height))
        {
            _sharp?.Dispose();
            _sharp = new RenderTexture("pixel-perfect", source.Width, source.Height, 0) { Filter = TextureFilter.Sharp };
        }
        queue.Blit(source, _sharp);
        queue.Blit(_sharp, destination);
    }

    protected override void OnEnable()
    {
        if (Get<Camera>() is not { } camera) return;
        _own = (camera.OrthographicSize, camera.Rect);
        Fit(camera);
    }

    /// <summary>After the brain, so that code that projects points in later hooks has the camera as it is drawn.</summary>
    protected override void OnLateFrame()
    {
        if (Get<Camera>() is { } camera) Fit(camera);
    }

    protected override void OnDisable()
    {
        if (Get<Camera>() is { } camera) (camera.OrthographicSize, camera.Rect) = _own;
        _sharp?.Dispose();
        _sharp = null;
    }

    /// <summary>The camera's world-to-clip matrix, shifted so that the lower left corner of its view lies on a pixel.</summary>
    internal Matrix4x4 SnappedProjection(Camera camera)
    {
        float grid = PixelsPerUnit * (UpscaleRT || PixelSnapping ? 1 : PixelRatio);
        var corner = camera.Transform.Position.AsVector2() - _artSize / PixelsPerUnit / 2;
        return Matrix4x4.CreateTranslation(new(corner - Snap(corner, grid), 0)) * camera.FromWorld * camera.Projection;
    }

    /// <summary>Shifts what one renderer has drawn, as a whole, so that its first corner lies on a pixel of the art.</summary>
    internal void SnapVertices(Span<Vertex> vertices)
    {
        if (!PixelSnapping || vertices.IsEmpty) return;
        var corner = vertices[0].Position.AsVector2();
        var shift = new Vector3(Snap(corner, PixelsPerUnit) - corner, 0);
        foreach (ref var vertex in vertices) vertex.Position += shift;
    }

    static Vector2 Snap(Vector2 point, float grid) => Vector2.Round(point * grid) / grid;

    void Fit(Camera camera)
    {
        var target = camera.TargetTexture is { } texture ? new Vector2(texture.Width, texture.Height) : Screen.Pixels.Size;
        var (corner, room) = (Vector2.Round(_own.Rect.Min * target), Floor(_own.Rect.Size * target + new Vector2(0.01f)));
        if (room.X < 1 || room.Y < 1) return;
        var reference = Vector2.Max(new(RefResolutionX, RefResolutionY), Vector2.One);
        float fittingZoom = Math.Min(room.X / reference.X, room.Y / reference.Y);
        PixelRatio = Math.Max((int)fittingZoom, 1);

        // An enlarged picture has only whole pixels of the art; drawn directly, those at the edges may be cut.
        var available = UpscaleRT ? Floor(room / PixelRatio) : room / PixelRatio;
        _artSize = Vector2.Min(available, new(CropFrameX ? reference.X : available.X, CropFrameY ? reference.Y : available.Y));
        var size = _artSize * PixelRatio;
        if (StretchFill && CropFrameX && CropFrameY) (_artSize, size) = (reference, Vector2.Round(reference * fittingZoom));

        corner += Floor((room - size) / 2);
        camera.Rect = Rect.FromMinMax(corner / target, (corner + size) / target);
        camera.OrthographicSize = _artSize.Y / PixelsPerUnit / 2;
    }

    static Vector2 Floor(Vector2 value) => Vector2.Round(value, MidpointRounding.ToNegativeInfinity);
}
