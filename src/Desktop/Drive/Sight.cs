/*
 * Lists the objects that show on the screen in the current frame and finds them by name or by
 * text. Reading All walks the active objects of the scenes through Look, which carries clip,
 * opacity and canvas down the tree and leaves the final size check to Add. The list is kept until
 * the clock's frame changes, and Texts, Find and WhyUnseen build on it. A change made after the
 * first read in a frame therefore shows only in the next one.
 */
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>Something that the player can see now.</summary>
/// <param name="Area">What is seen of it, on the logical screen.</param>
readonly record struct Seen(SceneObject Object, Rect Area);

/// <summary>What is on the screen, in the order of the tree.</summary>
sealed partial class Sight(World world)
{
    const float Faint = 0.02f;

    /// <summary>
    /// All hands out this same list and refills it in a later frame, so a caller that needs it
    /// longer must copy it.
    /// </summary>
    readonly List<Seen> _all = [];
    int _frame = -1;

    public List<Seen> All
    {
        get
        {
            if (_frame == world.Clock.Frame) return _all;
            _frame = world.Clock.Frame;
            _all.Clear();
            foreach (var scene in world.Scenes.All)
            {
                foreach (var root in scene.Roots) Look(root, Screen.Area, 1, canvas: null);
            }
            return _all;
        }
    }

    /// <summary>The texts that can be read now, without their tags and line breaks.</summary>
    public IEnumerable<string> Texts => All
        .Select(seen => seen.Object.Get<Label>())
        .Where(label => label is { IsRunning: true, Text: not "" } && label.Color.A > Faint)
        .Select(label => Tags().Replace(label!.Text, "").ReplaceLineEndings(" "));

    /// <summary>
    /// All that a name means: "button", "panel/button" (parents may be left out at the front), and "row[2]" for the second one of several.
    /// </summary>
    public List<Seen> Find(string name)
    {
        // For "row[2]", path is "row[2", the number is 2 and the name becomes "row". Without a
        // number it stays 0, which returns all matches.
        int number = 0;
        if (name is [.. var path, ']'] && path.LastIndexOf('[') is >= 0 and var bracket
            && int.TryParse(path[(bracket + 1)..], NumberStyles.None, CultureInfo.InvariantCulture, out number)) name = path[..bracket];
        var found = All.FindAll(seen => IsNamed(seen.Object, name));
        if (number == 0) return found;
        return number <= found.Count ? [found[number - 1]] : [];
    }

    /// <summary>A hint for a name that nothing in view has.</summary>
    public string WhyUnseen(string name)
    {
        string plain = name.Split('[')[0];
        foreach (var scene in world.Scenes.All)
        {
            foreach (var thing in scene.Roots.SelectMany(root => root.GetAllInChildren<Transform>()).Select(transform => transform.Object))
            {
                if (!IsNamed(thing, plain)) continue;
                // The first match in tree order decides the hint. When the plain name is in view,
                // only the number in brackets was too high.
                return !thing.IsActiveInTree ? $"{thing.Path} is switched off"
                    : Find(plain) is { Count: > 0 } some ? $"there are only {some.Count} of them"
                    : $"{thing.Path} is out of view";
            }
        }
        return "nothing has this name";
    }

    /// <summary>
    /// Compares from the end while climbing: "panel/button" loses "button" and the slash, then the
    /// parent must be "panel". Without the slash test, "mybutton" would find an object named
    /// "button".
    /// </summary>
    static bool IsNamed(SceneObject thing, ReadOnlySpan<char> name)
    {
        for (var at = thing; at is not null; at = at.Parent)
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

    void Look(SceneObject at, Rect clip, float alpha, Canvas? canvas)
    {
        if (!at.IsActive) return;
        if (at.Rect is { } rect)
        {
            if (at.Get<Canvas>() is { IsRunning: true } own)
            {
                // The outermost canvas, or one that overrides sorting, isn't cut by masks above
                // it. The outermost one still decides the camera for all below.
                if (canvas is null || own.OverrideSorting) clip = Screen.Area;
                canvas ??= own;
            }
            if (at.Get<CanvasGroup>() is { IsRunning: true } group) alpha = (group.IgnoreParentGroups ? 1 : alpha) * group.Alpha;
            var camera = canvas is null or { RenderMode: CanvasMode.Overlay } ? null : canvas.WorldCamera.Live() ?? Main;
            var area = camera is null ? rect.WorldBounds : Through(camera, Bounds.FromRect(rect.Rect).Transform(rect.ToWorld));
            area = area.Intersect(clip);
            if (canvas is not null && alpha > Faint) Add(at, area);
            // Set after Add, so that a mask cuts its children; its own area is cut only by the
            // masks above.
            if (at.Get<RectMask>() is { IsRunning: true } || at.Get<ShapeMask>() is { IsRunning: true }) clip = area;
        }
        // Clip and opacity from the canvas side don't apply to renderers.
        if (Main is { } eye && at.Get<Renderer>() is { IsRunning: true } renderer)
            Add(at, Through(eye, renderer.Bounds).Intersect(Screen.Area));
        foreach (var child in at.Children) Look(child, clip, alpha, canvas);
    }

    void Add(SceneObject thing, Rect area)
    {
        if (area is { Width: > 1, Height: > 1 }) _all.Add(new(thing, area));
    }

    /// <summary>The place on the screen of something in the world; empty when it is behind the camera.</summary>
    static Rect Through(Camera camera, Bounds bounds)
    {
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        for (int corner = 0; corner < 8; corner++)
        {
            // The three bits choose the signs: corner 5 gives (1, -1, 1).
            var side = new Vector3((corner & 1) * 2 - 1, (corner & 2) - 1, (corner & 4) / 2 - 1);
            var point = camera.ToScreen(bounds.Center + bounds.Extents * side);
            // A single corner behind the camera is enough to drop the whole box, because its
            // projection would be meaningless.
            if (point.Z <= 0) return default;
            min = Vector2.Min(min, new(point.X, point.Y));
            max = Vector2.Max(max, new(point.X, point.Y));
        }
        return Rect.FromMinMax(min, max);
    }

    [GeneratedRegex("</?(color|size|b|i)(=[^>]*)?>")]
    private static partial Regex Tags();
}
