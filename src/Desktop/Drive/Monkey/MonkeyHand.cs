/*
 * Turns random numbers into script lines that tap, drag, type or press keys at places found on the
 * current screen. Gesture picks a kind of gesture and asks Control for a target, which draws from
 * FreeControls with odds that fall with each earlier pick. TapNewest serves the search for a way
 * out and keeps a count of its own, which ForgetTaps resets. Monkey shares its dice with this
 * class, so one more or one fewer draw changes all later choices of a seed.
 */
using System.Globalization;
using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>Careless gestures, each as lines of a script. It prefers the controls that it has tapped least.</summary>
sealed class MonkeyHand(Driver driver, Random dice)
{
    /// <summary>
    /// Among them are markup, format placeholders, an emoji, a long sentence and a number too large
    /// for an int.
    /// </summary>
    static readonly string[] Texts =
    [
        "1", "0417", "0325", "secret12", "moonlamp", "你好", "-5", "99999999999", "<b>粗</b><color=red>",
        "'; --", "🐉龙", "{0}", "%s\\n",
        "很长的一句话，一直写下去，看看它什么时候才会停下来，停不下来也没有关系，反正夜还很长，灯也还亮着。",
    ];

    static readonly string[] Keys =
        ["enter", "tab", "space", "left", "right", "up", "down", "w", "a", "s", "d", "j", "k", "backspace", "1"];

    /// <summary>
    /// Counted by name for the life of this object, so a window that is built anew keeps its
    /// counts; _tapsNow counts by object, so there a new control starts at zero.
    /// </summary>
    readonly Dictionary<string, int> _taps = [];
    readonly Dictionary<SceneObject, int> _tapsNow = [];
    /// <summary>
    /// Refilled by each hit test, so its content holds only until the next one.
    /// </summary>
    readonly List<SceneObject> _hits = [];

    /// <summary>Starts a new count for <see cref="TapNewest"/>.</summary>
    public void ForgetTaps() => _tapsNow.Clear();

    /// <summary>
    /// Runs lazily: a target is looked up when the caller asks for the next line, thus on the
    /// screen that the previous line left behind.
    /// </summary>
    public IEnumerable<string> Gesture()
    {
        if (driver.World.Input.TextEntry is not null && dice.Next(3) == 0) yield return $"type {Pick(Texts)}";
        // Cases 0 to 11 take half of the 24 numbers; the other half are single taps.
        switch (dice.Next(24))
        {
            case 0:
                yield return $"tap {Write(Anywhere())}";
                break;
            case 1:
                // Kept in a variable so that both taps hit one point; a second call of Control
                // could choose another.
                string twice = $"tap {Write(Control())}";
                yield return twice;
                yield return twice;
                break;
            case 2:
                var held = Control();
                yield return $"drag {Write(held)} {Write(held)} 0.8";
                break;
            case 3 or 4:
                yield return $"drag {Write(Control())} {Write(Anywhere())}";
                break;
            case 5:
                yield return $"drag {Write(Anywhere())} {Write(Anywhere())}";
                break;
            case 6:
                // The caller must run all four lines, or finger 1 stays down.
                yield return $"finger 1 down {Write(Control())}";
                yield return $"tap {Write(Control())}";
                yield return $"finger 1 move {Write(Anywhere())}";
                yield return "finger 1 up";
                break;
            case 7:
                // The upper bound is exclusive, so this gives -5 to 5, zero included.
                yield return $"wheel {Write(Control())} {dice.Next(-5, 6)}";
                break;
            case 8 or 9:
                yield return "key back";
                break;
            case 10:
                yield return $"key {Pick(Keys)}";
                break;
            case 11:
                yield return $"key hold {Pick(Keys)} {Write(dice.NextSingle())}";
                break;
            default:
                yield return $"tap {Write(Control())}";
                break;
        }
        if (dice.Next(3) > 0) yield return $"sleep {Write(dice.NextSingle())}";
    }

    /// <summary>Taps the control that was tapped least since <see cref="ForgetTaps"/>.</summary>
    public string TapNewest()
    {
        var free = FreeControls();
        if (free.Count == 0) return $"tap {Write(Anywhere())}";
        // MinBy takes the first of equals, so the shuffle decides ties: with counts 2, 0, 0 either
        // of the last two may come.
        var (control, point) = free.OrderBy(_ => dice.Next()).MinBy(control => _tapsNow.GetValueOrDefault(control.Control));
        _tapsNow[control] = _tapsNow.GetValueOrDefault(control) + 1;
        return $"tap {Write(point)}";
    }

    /// <summary>Whether taps in the middle of the screen arrive at this screen, and not at something that covers it.</summary>
    public bool Reaches(SceneObject screen)
    {
        foreach (var point in (Vector2[])[new(540, 960), new(162, 1166), new(900, 500)])
        {
            driver.World.Part<PointerEvents>().UnderPoint(point, _hits);
            if (_hits.Count == 0 || !_hits[0].IsDescendantOf(screen)) return false;
        }
        return true;
    }

    static string Write(float number) => number.ToString("0.##", CultureInfo.InvariantCulture);

    static string Write(Vector2 point) => $"{point.X:0} {point.Y:0}";

    T Pick<T>(T[] choices) => choices[dice.Next(choices.Length)];

    Vector2 Anywhere() => new(dice.Next(Screen.Width), dice.Next(Screen.Height));

    /// <summary>
    /// Counts the pick at once, whether or not the tap is carried out.
    /// </summary>
    Vector2 Control()
    {
        var free = FreeControls();
        if (free.Count == 0) return Anywhere();
        // Untapped weighs 1, tapped three times 0.25. Of these two, a chosen value of 1.1 leaves
        // 0.1 after the first and so picks the second; values up to 1 pick the first.
        double[] weights = [.. free.Select(control => 1.0 / (1 + _taps.GetValueOrDefault(NameOf(control.Control))))];
        double chosen = dice.NextDouble() * weights.Sum();
        int i = 0;
        while (i < weights.Length - 1 && (chosen -= weights[i]) > 0) i++;
        string name = NameOf(free[i].Control);
        _taps[name] = _taps.GetValueOrDefault(name) + 1;
        return free[i].Point;
    }

    /// <summary>Two controls of one name in different windows differ, and two rows of one list don't.</summary>
    static string NameOf(SceneObject control) => $"{control.Parent?.Name}/{control.Name}";

    /// <summary>The visible controls that a tap in their middle reaches; all of them if one covers the others.</summary>
    List<(SceneObject Control, Vector2 Point)> FreeControls()
    {
        // Given up for all tappable controls if it ends with fewer than two, so callers get an
        // empty list only when nothing is tappable.
        var free = new List<(SceneObject, Vector2)>();
        foreach (var (control, area) in driver.Visible.Tappable)
        {
            driver.World.Part<PointerEvents>().UnderPoint(area.Center, _hits);
            if (_hits.Count == 0) continue;
            // The topmost hit may be a part of the control, so its handler is compared, not the
            // hit itself.
            bool isReached = PointerEvents.FindHandler(_hits[0], PointerEventKind.Click) == control
                || PointerEvents.FindHandler(_hits[0], PointerEventKind.Down) == control;
            if (isReached) free.Add((control, area.Center));
        }
        // A guide covers the screen and lets the taps through that it waits for.
        return free.Count > 1 ? free : [.. driver.Visible.Tappable.Select(visible => (visible.Object, visible.Area.Center))];
    }
}
