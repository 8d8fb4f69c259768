using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>The point at which a tap reaches an object, or the reason why it can't be tapped now.</summary>
readonly record struct TapTarget(Vector2 Point, string? Problem = null)
{
    /// <summary>In logical units a frame. A tap would miss a faster object, or only stop its list.</summary>
    const float MaxSpeed = 3;

    /// <summary>Fractions of the area to try: the centre first, then the parts that something on top may leave free.</summary>
    static readonly Vector2[] Candidates =
    [
        new(0.5f, 0.5f), new(0.5f, 0.2f), new(0.5f, 0.8f), new(0.2f, 0.5f), new(0.8f, 0.5f),
        new(0.1f, 0.1f), new(0.9f, 0.1f), new(0.1f, 0.9f), new(0.9f, 0.9f),
    ];

    static TapTarget None(string problem) => new(default, problem);

    /// <param name="previous">The target's point in the previous frame.</param>
    public static TapTarget Find(string name, Driver driver, Vector2 previous)
    {
        var found = driver.Visible.Find(name);
        return found.Count == 0 ? None(driver.Visible.WhyNotFound(name)) : Choose(found, name, driver, previous);
    }

    /// <summary>Finds the label that reads exactly this, for rows whose place in their list isn't known.</summary>
    public static TapTarget FindText(string text, Driver driver, Vector2 previous)
    {
        var found = driver.Visible.All.FindAll(visible => visible.Object.Get<Label>()?.Text == text);
        return found.Count == 0 ? None("no visible text is exactly this") : Choose(found, text, driver, previous);
    }

    static TapTarget Choose(List<VisibleObject> found, string name, Driver driver, Vector2 previous)
    {
        var targets = found.ConvertAll(visible => Find(visible, driver.World));
        var free = targets.FindAll(target => target.Problem is null);
        if (free.Count == 0) return targets[0];
        if (free.Count > 1)
        {
            var paths = found.Where((_, i) => targets[i].Problem is null).Select(visible => visible.Object.Path).Take(5);
            return None($"the name matches {free.Count} objects: {string.Join(", ", paths)}. Write more of the path, or {name}[1]");
        }
        return Vector2.Distance(previous, free[0].Point) <= MaxSpeed ? free[0] : free[0] with { Problem = "it is still moving" };
    }

    static TapTarget Find(VisibleObject visible, World world)
    {
        var hits = new List<SceneObject>();
        SceneObject? cover = null;
        foreach (var fraction in Candidates)
        {
            var point = visible.Area.Min + visible.Area.Size * fraction;
            world.Part<PointerEvents>().UnderPoint(point, hits);
            if (hits.Count == 0)
            {
                // World objects get no pointer events: their screen casts a ray at the tap.
                if (visible.Object.Rect is null) return new(point);
                continue;
            }
            // An image or a caption may leave the tap to the button that contains it, but a control must get its own.
            bool isLeft = !VisibleObjects.IsTappable(visible.Object) && visible.Object.IsDescendantOf(hits[0]);
            if (!isLeft && !hits[0].IsDescendantOf(visible.Object))
            {
                cover ??= hits[0];
                continue;
            }
            var handler = PointerEvents.FindHandler(hits[0], PointerEventKind.Click) ?? hits[0];
            if (handler.Get<Selectable>() is { IsInteractable: false }) return None($"{handler.Path} is not interactable");
            return world.Part<PointerEvents>().MayIgnorePress(point) ? None($"{handler.Path} is where the last click was") : new(point);
        }
        return None(cover is null ? $"{visible.Object.Path} lets taps through" : $"{visible.Object.Path} is covered by {cover.Path}");
    }
}
