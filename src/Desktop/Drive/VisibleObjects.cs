using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>An object that the player can see now.</summary>
/// <param name="Area">Its visible part, in logical screen units.</param>
readonly record struct VisibleObject(SceneObject Object, Rect Area);

/// <summary>The objects that are on the screen in this frame, in tree order.</summary>
sealed partial class VisibleObjects(World world)
{
    const float MinAlpha = 0.02f;

    readonly List<VisibleObject> _all = [];
    int _frame = -1;

    public List<VisibleObject> All
    {
        get
        {
            if (_frame == world.Clock.Frame) return _all;
            _frame = world.Clock.Frame;
            _all.Clear();
            foreach (var scene in world.Scenes.All)
            {
                foreach (var root in scene.Roots) Collect(root, Screen.Area, 1, canvas: null);
            }
            return _all;
        }
    }

    /// <summary>The objects that react to a tap, also while something covers them.</summary>
    public IEnumerable<VisibleObject> Tappable => All.Where(visible => IsTappable(visible.Object));

    public static bool IsTappable(SceneObject candidate) =>
        PointerEvents.FindHandler(candidate, PointerEventKind.Click) == candidate
        || PointerEvents.FindHandler(candidate, PointerEventKind.Down) == candidate;

    /// <summary>The texts that can be read now, without their tags and line breaks.</summary>
    public IEnumerable<string> Texts => TextsOf(All);

    /// <summary>The texts that can be read in an object and its descendants, joined with spaces.</summary>
    public string TextOf(SceneObject root) => string.Join(' ', TextsOf(All.Where(visible => visible.Object.IsDescendantOf(root))));

    static IEnumerable<string> TextsOf(IEnumerable<VisibleObject> objects) => objects
        .Select(visible => visible.Object.Get<Label>())
        .Where(label => label is { IsRunning: true, Text: not "" } && label.Color.A > MinAlpha)
        .Select(label => Tags().Replace(label!.Text, "").ReplaceLineEndings(" "));

    /// <summary>
    /// The objects that match a name: "button", the end of a path ("panel/button"), or "row[2]" for the second of several.
    /// </summary>
    public List<VisibleObject> Find(string name)
    {
        int number = 0;
        if (name is [.. var path, ']'] && path.LastIndexOf('[') is >= 0 and var bracket
            && int.TryParse(path[(bracket + 1)..], NumberStyles.None, CultureInfo.InvariantCulture, out number)) name = path[..bracket];
        var found = All.FindAll(visible => IsNamed(visible.Object, name));
        if (number == 0) return found;
        return number <= found.Count ? [found[number - 1]] : [];
    }

    /// <summary>Explains why a name matches no visible object.</summary>
    public string WhyNotFound(string name)
    {
        string plain = name.Split('[')[0];
        foreach (var scene in world.Scenes.All)
        {
            var transforms = scene.Roots.SelectMany(root => root.GetAllInChildren<Transform>());
            foreach (var candidate in transforms.Select(transform => transform.Object))
            {
                if (!IsNamed(candidate, plain)) continue;
                return !candidate.IsActiveInTree ? $"{candidate.Path} is inactive"
                    : Find(plain) is { Count: > 0 } some ? $"there are only {some.Count} of them"
                    : $"{candidate.Path} is out of view";
            }
        }
        return "nothing has this name";
    }

    static bool IsNamed(SceneObject candidate, ReadOnlySpan<char> name)
    {
        for (var at = candidate; at is not null; at = at.Parent)
        {
            if (!name.EndsWith(at.Name)) return false;
            name = name[..^at.Name.Length];
            if (name.IsEmpty) return true;
            if (name[^1] != '/') return false;
            name = name[..^1];
        }
        return false;
    }

    Camera? Main => world.Part<Cameras>().Main;

    void Collect(SceneObject at, Rect clip, float alpha, Canvas? canvas)
    {
        if (!at.IsActive) return;
        if (at.Rect is { } rect)
        {
            if (at.Get<Canvas>() is { IsRunning: true } own)
            {
                if (canvas is null || own.OverrideSorting) clip = Screen.Area;
                canvas ??= own;
            }
            if (at.Get<CanvasGroup>() is { IsRunning: true } group) alpha = (group.IgnoreParentGroups ? 1 : alpha) * group.Alpha;
            var camera = canvas is null or { RenderMode: CanvasMode.Overlay } ? null : canvas.WorldCamera.Live() ?? Main;
            var area = camera is null ? rect.WorldBounds : Project(camera, Bounds.FromRect(rect.Rect).Transform(rect.ToWorld));
            area = area.Intersect(clip);
            if (canvas is not null && alpha > MinAlpha) Add(at, area);
            if (at.Get<RectMask>() is { IsRunning: true } || at.Get<ShapeMask>() is { IsRunning: true }) clip = area;
        }
        if (Main is { } main && at.Get<Renderer>() is { IsRunning: true } renderer)
            Add(at, Project(main, renderer.Bounds).Intersect(Screen.Area));
        foreach (var child in at.Children) Collect(child, clip, alpha, canvas);
    }

    void Add(SceneObject candidate, Rect area)
    {
        if (area is { Width: > 1, Height: > 1 }) _all.Add(new(candidate, area));
    }

    /// <summary>The screen area of a box in the world; empty when it is behind the camera.</summary>
    static Rect Project(Camera camera, Bounds bounds)
    {
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        for (int corner = 0; corner < 8; corner++)
        {
            var side = new Vector3((corner & 1) * 2 - 1, (corner & 2) - 1, (corner & 4) / 2 - 1);
            var point = camera.ToScreen(bounds.Center + bounds.Extents * side);
            if (point.Z <= 0) return default;
            min = Vector2.Min(min, new(point.X, point.Y));
            max = Vector2.Max(max, new(point.X, point.Y));
        }
        return Rect.FromMinMax(min, max);
    }

    [GeneratedRegex("</?(color|size|b|i)(=[^>]*)?>")]
    private static partial Regex Tags();
}
