using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum CanvasMode
{
    /// <summary>Drawn over everything, in logical screen units: world positions equal screen points.</summary>
    Overlay,

    /// <summary>Fills the view of its camera.</summary>
    Camera,

    /// <summary>Placed in the world like any other object.</summary>
    World,
}

/// <summary>
/// Draws its descendants in tree order: later siblings over earlier ones, children over their parent. A nested canvas is part of the outer
/// one unless it overrides sorting.
/// </summary>
public sealed partial class Canvas : UiComponent
{
    [Stored] public CanvasMode RenderMode { get; set; }

    /// <summary>Canvases with a higher order draw on top.</summary>
    [Stored] public int SortingOrder { get; set; }

    /// <summary>The sorting layer within a camera's view; see <see cref="SortingLayers"/>.</summary>
    [Stored] public string SortingLayerName { get; set; } = "Default";

    /// <summary>Sorts a nested canvas by its own order, and exempts it from the masks of its ancestors.</summary>
    [Stored] public bool OverrideSorting { get; set; }

    /// <summary>Screen units per canvas unit.</summary>
    [Stored]
    public float ScaleFactor
    {
        get;
        set
        {
            field = value > 0.001f ? value : 1;
            if (IsRunning) FitScreen();
        }
    } = 1;

    /// <summary>Canvas units for one world unit of a picture: 200 doubles natural sizes, borders and tiles.</summary>
    [Stored] public float ReferencePixelsPerUnit { get; set; } = SpriteData.DefaultUnit;

    /// <summary>
    /// Moves the edges of pictures to whole pixels of the window, so that thin lines stay sharp at any window size. Slow movements become
    /// uneven. For overlay canvases.
    /// </summary>
    [Stored] public bool PixelPerfect { get; set; }

    /// <summary>Gives a nested canvas a <see cref="PixelPerfect"/> of its own. Otherwise the outer one's applies.</summary>
    [Stored] public bool OverridePixelPerfect { get; set; }

    /// <summary>The camera whose view it fills, or through which pointers hit it; null means the main camera.</summary>
    [Stored] public Camera? WorldCamera { get; set; }

    /// <summary>The distance in front of its camera.</summary>
    [Stored] public float PlaneDistance { get; set; } = 100;

    /// <summary>Whether it is drawn as a screen overlay. A nested canvas follows the outermost one.</summary>
    internal bool IsOverlay => Outermost.RenderMode == CanvasMode.Overlay;

    internal bool SnapsToPixels => !OverridePixelPerfect && ParentCanvas is { } outer ? outer.SnapsToPixels : PixelPerfect && IsOverlay;

    /// <summary>The factor for the natural sizes of its pictures.</summary>
    internal float PictureScale => Outermost.ReferencePixelsPerUnit / SpriteData.DefaultUnit;

    Canvas Outermost => ParentCanvas?.Outermost ?? this;

    Camera? Eye => WorldCamera.Live() ?? ParentCanvas?.Eye ?? World.Part<Cameras>().Main;

    /// <summary>Whether it is sorted and painted on its own, and not as part of its parent canvas.</summary>
    internal bool IsLayer => OverrideSorting || ParentCanvas is null;

    internal Canvas? ParentCanvas
    {
        get
        {
            for (var at = Object.Parent; at is not null; at = at.Parent)
                if (at.Rect?.Canvas is { } canvas) return canvas;
            return null;
        }
    }

    protected override void OnEnable()
    {
        RectTransform.Canvas = this;
        World.Part<Canvases>().Add(this);
        // Start pointer events now that there is something to hit.
        World.Part<PointerEvents>();
        FitScreen();
    }

    /// <summary>
    /// Adds a renderer to a separately painted canvas that isn't an overlay, so that cameras sort it with other renderers.
    /// </summary>
    internal void ShowToCameras()
    {
        if (IsOverlay || !IsLayer) return;
        Object.Layer = Outermost.Object.Layer;
        var seen = Object.Require<CanvasInWorld>();
        seen.SortingOrder = SortingOrder;
        if (seen.SortingLayer != SortingLayerName) seen.SortingLayer = SortingLayerName;
    }

    protected override void OnDisable()
    {
        RectTransform.Canvas = null;
        World.Part<Canvases>().Remove(this);
    }

    internal bool TryGetRay(Vector2 screenPoint, out PointerRay ray)
    {
        ray = PointerRay.OfScreen(screenPoint);
        if (IsOverlay) return true;
        if (Eye is not { } camera || (camera.EventMask >> Object.Layer & 1) == 0) return false;
        var (origin, direction) = camera.RayAt(screenPoint);
        ray = new(origin, direction);
        return true;
    }

    /// <summary>Where a world point of this canvas is seen.</summary>
    internal Vector2 ToScreen(Vector3 point) => (!IsOverlay && Eye is { } camera ? camera.ToScreen(point) : point).AsVector2();

    internal void FollowCamera()
    {
        if (RenderMode != CanvasMode.Camera || ParentCanvas is not null || Eye is not { } camera) return;
        var center = camera.FromViewport(new(0.5f, 0.5f, PlaneDistance));
        float height = Vector3.Distance(camera.FromViewport(new(0.5f, 0, PlaneDistance)), camera.FromViewport(new(0.5f, 1, PlaneDistance)));
        RectTransform.Pivot = new(0.5f);
        RectTransform.Size = new Vector2(Screen.Height * camera.Aspect, Screen.Height) / ScaleFactor;
        (RectTransform.Position, RectTransform.Rotation) = (center, camera.Transform.Rotation);
        RectTransform.LocalScale = new(height / Screen.Height * ScaleFactor);
    }

    void FitScreen()
    {
        if (RenderMode != CanvasMode.Overlay || ParentCanvas is not null) return;
        var rect = RectTransform;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0.5f);
        rect.SizeDelta = Screen.Area.Size / ScaleFactor;
        rect.LocalScale = new(ScaleFactor);
        rect.LocalRotation = Quaternion.Identity;
        rect.Position = new(Screen.Area.Center, 0);
    }
}
