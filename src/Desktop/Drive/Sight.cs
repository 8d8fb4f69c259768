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
                foreach (var root in scene.Roots) Look(root, Screen.Area, 1, isOnCanvas: false);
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
            foreach (var thing in scene.Roots.SelectMany(root => root.AllBelow<Transform>()).Select(transform => transform.Object))
            {
                if (!IsNamed(thing, plain)) continue;
                return !thing.IsActiveInTree ? $"{thing.Path} is switched off"
                    : Find(plain) is { Count: > 0 } some ? $"there are only {some.Count} of them"
                    : $"{thing.Path} is out of view";
            }
        }
        return "nothing has this name";
    }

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

    void Look(SceneObject at, Rect clip, float alpha, bool isOnCanvas)
    {
        if (!at.IsActive) return;
        if (at.Rect is { } rect)
        {
            if (at.Get<Canvas>() is { IsRunning: true } canvas)
            {
                isOnCanvas = true;
                if (canvas.OverrideSorting) clip = Screen.Area;
            }
            if (at.Get<CanvasGroup>() is { IsRunning: true } group) alpha = (group.IgnoreParentGroups ? 1 : alpha) * group.Alpha;
            var area = rect.WorldBounds.Intersect(clip);
            if (isOnCanvas && alpha > Faint && area is { Width: > 1, Height: > 1 }) _all.Add(new(at, area));
            if (at.Get<RectMask>() is { IsRunning: true } || at.Get<ShapeMask>() is { IsRunning: true }) clip = area;
        }
        foreach (var child in at.Children) Look(child, clip, alpha, isOnCanvas);
    }

    [GeneratedRegex("</?(color|size|b|i)(=[^>]*)?>")]
    private static partial Regex Tags();
}
