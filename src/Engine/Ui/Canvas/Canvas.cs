using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum CanvasMode
{
    /// <summary>Over everything, in the units of the logical screen: a world position on it is a screen point.</summary>
    Overlay,

    /// <summary>Fills the view of its camera.</summary>
    Camera,

    /// <summary>Stands in the world as any other thing does.</summary>
    World,
}

/// <summary>
/// Shows everything below it in the order of the tree: later siblings over earlier ones, children over their parent.
/// A canvas inside another one is part of it, unless it has a sorting order of its own.
/// </summary>
public sealed partial class Canvas : UiComponent
{
    [Stored] public CanvasMode RenderMode { get; set; }

    /// <summary>Canvases with a larger one lie over those with a smaller one.</summary>
    [Stored] public int SortingOrder { get; set; }

    /// <summary>Among the things of a camera's view; see <see cref="SortingLayers"/>.</summary>
    [Stored] public string SortingLayerName { get; set; } = "Default";

    /// <summary>Inside another canvas: comes out of its place and of the masks around it, and is sorted by itself.</summary>
    [Stored] public bool OverrideSorting { get; set; }

    /// <summary>Screen units for one unit of the canvas.</summary>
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

    /// <summary>The camera whose view it fills, or through which the player points at it; none means the main one.</summary>
    [Stored] public Camera? WorldCamera { get; set; }

    /// <summary>How far ahead of its camera it stands.</summary>
    [Stored] public float PlaneDistance { get; set; } = 100;

    /// <summary>One inside another canvas is drawn as that one is.</summary>
    internal bool IsOverlay => Outermost.RenderMode == CanvasMode.Overlay;

    Canvas Outermost => ParentCanvas?.Outermost ?? this;

    Camera? Eye => WorldCamera.Live() ?? ParentCanvas?.Eye ?? World.Part<Cameras>().Main;

    /// <summary>Painted by itself, not as a part of the canvas above it.</summary>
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
        // From now on there is something to point at.
        World.Part<PointerEvents>();
        FitScreen();
    }

    /// <summary>One that is painted by itself, but not on the screen, takes its turn among the things that cameras see.</summary>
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
        if (Eye is not { } camera) return false;
        var (origin, way) = camera.RayAt(screenPoint);
        ray = new(origin, way);
        return true;
    }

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
