using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>Where to touch something so that the touch reaches it, or the reason why it can't be touched now.</summary>
readonly record struct Aim(Vector2 Point, string? Problem = null)
{
    /// <summary>
    /// Logical units a frame. Faster things are on their way somewhere: a finger would miss them, or only stop their list.
    /// </summary>
    const float Calm = 3;

    /// <summary>Shares of the area to try: the middle first, then what shows beside something that lies over it.</summary>
    static readonly Vector2[] Places =
    [
        new(0.5f, 0.5f), new(0.5f, 0.2f), new(0.5f, 0.8f), new(0.2f, 0.5f), new(0.8f, 0.5f),
        new(0.1f, 0.1f), new(0.9f, 0.1f), new(0.1f, 0.9f), new(0.9f, 0.9f),
    ];

    static Aim None(string problem) => new(default, problem);

    /// <param name="last">Where it was aimed at in the frame before.</param>
    public static Aim At(string name, Sight sight, World world, Vector2 last)
    {
        var found = sight.Find(name);
        if (found.Count == 0) return None(sight.WhyUnseen(name));
        var aims = found.ConvertAll(seen => At(seen, world));
        var free = aims.FindAll(aim => aim.Problem is null);
        if (free.Count > 1)
            return None($"the name means {free.Count} things: "
                + $"{string.Join(", ", found.Where((_, i) => aims[i].Problem is null).Select(seen => seen.Object.Path).Take(5))}. " +
                $"Write more of the path, or {name}[1]");
        if (free.Count == 0) return aims[0];
        return Vector2.Distance(last, free[0].Point) <= Calm ? free[0] : free[0] with { Problem = "it is still moving" };
    }

    static Aim At(Seen seen, World world)
    {
        var hits = new List<SceneObject>();
        SceneObject? over = null;
        foreach (var place in Places)
        {
            var point = seen.Area.Min + seen.Area.Size * place;
            world.Part<PointerEvents>().UnderPoint(point, hits);
            if (hits.Count == 0)
            {
                // Things of the world have no touches of their own: the screen asks what is under them.
                if (seen.Object.Rect is null) return new(point);
                continue;
            }
            // A picture or a caption may leave the touch to the button that it is a part of.
            if (!hits[0].IsDescendantOf(seen.Object) && !seen.Object.IsDescendantOf(hits[0]))
            {
                over ??= hits[0];
                continue;
            }
            var handler = PointerEvents.FindHandler(hits[0], PointerEventKind.Click) ?? hits[0];
            return handler.Get<Selectable>() is { IsInteractable: false } ? None($"{handler.Path} is locked") : new(point);
        }
        return None(over is null ? $"{seen.Object.Path} lets touches through" : $"{seen.Object.Path} is covered by {over.Path}");
    }
}
