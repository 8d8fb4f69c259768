/*
 * Turns the steps of a script into iterators that play the game through its input, look at the
 * screen and wait. Prepare picks the iterator and converts its numbers at once, while the
 * iterator's own work starts only when it is enumerated. Waiting goes through Until, which asks a
 * question once a frame until it has no objection or time is up. Pointer steps feed input events
 * with frames between them, and a carry leaves its end point in _carriedTo for the release. Hear,
 * Picture and WantsRestart connect the steps with whoever runs them.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using Kelvarin.Desktop.Gallery;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Platform;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Drive;

/// <summary>
/// What the steps of a script do. Each yields null for a frame to pass, or another step to be done first, and throws what went wrong.
/// </summary>
sealed class Steps(World world, GameWindow? window, LocalServices? services, string? firstError = null)
{
    /// <summary>
    /// The first is the number of looks that Until grants even when its time is up, the second the
    /// lines of a stack trace that Hear keeps.
    /// </summary>
    const int FewestLooks = 10, DeepestStack = 10;

    readonly Sight _sight = new(world);

    /// <summary>Where the pointer has stopped.</summary>
    Vector2 _carriedTo;

    /// <summary>Real seconds that a step waits for what it needs.</summary>
    public double Patience { get; init; } = 10;

    /// <summary>The first error of the game that was logged, also before a restart.</summary>
    public string? FirstError { get; private set; } = firstError;

    /// <summary>The number of the picture that is being made. A new size of the window shows from the next one on.</summary>
    public int Picture { get; set; }

    /// <summary>
    /// Set by the "restart" step and not reset here, so a restarted game needs a new object.
    /// FirstError can be passed on to that one.
    /// </summary>
    public bool WantsRestart { get; private set; }

    /// <summary>
    /// Later errors are ignored, as they are often consequences of the first. Keeps the message and
    /// up to ten lines of its stack.
    /// </summary>
    public void Hear(LogEntry entry)
    {
        if (entry.Type is LogType.Error or LogType.Exception or LogType.Assert)
            FirstError ??= string.Join('\n', entry.StackTrace.Split('\n').Take(DeepestStack).Prepend(entry.Message));
    }

    /// <summary>Finds what a step means without doing anything yet, so that a script can be checked before it starts.</summary>
    public IEnumerable Prepare(Step step) => step.Words switch
    {
        ["wait", var name] => WaitFor(name),
        ["wait", var name, var seconds] => WaitFor(name, Number(seconds)),
        ["tap", var x, var y] => Hold(new(Number(x), Number(y)), 0),
        ["tap", var name] => HoldThing(name, 0),
        ["hold", var name, var seconds] => HoldThing(name, Number(seconds)),
        ["drag", var x1, var y1, var x2, var y2] => Drag(new(Number(x1), Number(y1)), new(Number(x2), Number(y2))),
        ["drag", var x1, var y1, var x2, var y2, var seconds] =>
            Drag(new(Number(x1), Number(y1)), new(Number(x2), Number(y2)), Number(seconds)),
        ["carry", var name, var x, var y, var seconds] => CarryThing(name, new(Number(x), Number(y)), Number(seconds)),
        ["release"] => Release(),
        ["drag", var from, var to] => DragThing(from, to),
        ["type", var text] => Type(text),
        ["key", "back"] => Press(Key.Escape),
        ["key", var key] when Enum.TryParse(key, ignoreCase: true, out Key known) && known is > Key.None and < Key.Count => Press(known),
        ["expect", "text", var text] => ExpectText(text),
        ["expect", "no", "text", var text] => ExpectNoText(text),
        ["shot", var file] => ShootAtRest(file),
        ["shot", var file, "now"] => Shoot(file),
        ["size", var size] when size.Split('x') is [var width, var height] => Resize((int)Number(width), (int)Number(height)),
        ["tree"] => Once(() => PrintTrees(world.Scenes.All.SelectMany(scene => scene.Roots))),
        ["tree", var name] => PrintTree(name),
        ["gallery"] => Once(OpenGallery),
        ["player", var name] => LogIn(name),
        ["restart"] => Restart(),
        ["server", "kill"] => Once(Services.Kill),
        ["server", "start"] => Once(StartServices),
        ["server", "back"] => WaitForServices(),
        ["server", _, ..] =>
            Once(() => PrintAnswer(step.Source[(step.Source.IndexOf("server", StringComparison.Ordinal) + "server".Length)..])),
        ["disk", "full"] => Once(SmallDisk.Fill),
        ["disk", "free"] => Once(SmallDisk.Free),
        ["log", "clean"] => Once(ExpectCleanLog),
        _ => throw new StepException("there is no such step; docs/drive.md has them all"),
    };

    /// <summary>What there is to touch and to read, for the report of a failure.</summary>
    public string Describe()
    {
        // An object counts only if the handler found for it is the object itself, so a label that
        // leaves clicks to its button isn't listed as something to touch.
        var handlers = _sight.All.Where(seen => PointerEvents.FindHandler(seen.Object, PointerEventKind.Click) == seen.Object
            || PointerEvents.FindHandler(seen.Object, PointerEventKind.Down) == seen.Object);
        string error = FirstError is null ? "" : $"\n  first error of the game: {FirstError}";
        return $"  to touch: {List(handlers.Select(seen => seen.Object.Name))}\n  to read: "
            + $"{List(_sight.Texts.Select(text => $"\"{text}\""))}{error}";

        // Names without repeats, at most 40, so that a full screen doesn't bury the report.
        static string List(IEnumerable<string> names) =>
            names.Distinct().Take(40).ToArray() is { Length: > 0 } some ? string.Join(", ", some) : "nothing";
    }

    /// <summary>
    /// Throws as soon as it is read. For "server kill" that is already in Prepare, where the
    /// delegate is made; the other server steps read it only when they run.
    /// </summary>
    LocalServices Services => services ?? throw new StepException("this game has no services");

    /// <summary>Over when they answer.</summary>
    void StartServices()
    {
        Services.Start();
        // The answer itself is dropped; the call is there to get one, and a refusal fails the
        // step.
        Command("help");
    }

    /// <summary>
    /// First waits for the game to start them by itself, and only then asks for an answer.
    /// </summary>
    IEnumerable WaitForServices()
    {
        yield return Until(() => Services.IsRunning ? null : "the game doesn't bring its services back");
        StartServices();
    }

    void PrintAnswer(string line)
    {
        // A plain "ok" says nothing new, so only other answers are printed.
        if (Command(line) is not "ok" and var answer) Console.WriteLine(answer);
    }

    /// <summary>
    /// Trims because the line from Prepare still has the space after "server". A refused command
    /// becomes a failure of the step, with its message kept.
    /// </summary>
    string Command(string line)
    {
        try
        {
            return Services.Command(line.Trim());
        }
        catch (InvalidOperationException e)
        {
            throw new StepException(e.Message);
        }
    }

    /// <summary>
    /// Called while Prepare chooses the iterator, so a wrong number fails the check of the script
    /// and not its run. Infinity and NaN are refused too.
    /// </summary>
    static float Number(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out float number) && float.IsFinite(number)
        ? number
        : throw new StepException($"\"{text}\" should be a number");

    /// <summary>
    /// Without seconds, Patience is the limit. The hint is worked out anew at each look, so the
    /// failure reports the last state.
    /// </summary>
    IEnumerable WaitFor(string name, double? seconds = null) =>
        Until(() => _sight.Find(name).Count > 0 ? null : _sight.WhyUnseen(name), seconds);

    IEnumerable ExpectText(string text) => Until(() => _sight.Texts.Any(shown => shown.Contains(text)) ? null : "no text in view has it");

    /// <summary>
    /// Met in the first frame without the text; it doesn't watch whether the text comes back later.
    /// </summary>
    IEnumerable ExpectNoText(string text) =>
        Until(() => _sight.Texts.FirstOrDefault(shown => shown.Contains(text)) is { } shown ? $"\"{shown}\" is in view" : null);

    /// <summary>Goes on in the first frame in which nothing is in the way any more.</summary>
    IEnumerable Until(Func<string?> problem, double? limit = null)
    {
        double seconds = limit ?? Patience;
        // Real time, so the speed of the game's clock doesn't stretch or shorten the wait.
        long start = Environment.TickCount64;
        // A single frame may take all of the time on a busy machine.
        for (int looks = 1; problem() is { } reason; looks++)
        {
            // Both limits must be passed: with 10 seconds, a wait fails at the eleventh look at
            // the earliest, and only if more than 10 seconds have gone by.
            if (looks > FewestLooks && Environment.TickCount64 - start > seconds * 1000)
                throw new StepException($"{reason} (waited {seconds:0.#} s)");
            yield return null;
        }
    }

    IEnumerable HoldThing(string name, double seconds)
    {
        Vector2 point = default;
        // Each look overwrites the point, so after the wait it holds the one that was accepted.
        yield return Until(Aimed(name, found => point = found));
        yield return Hold(point, seconds);
    }

    IEnumerable DragThing(string from, string to)
    {
        Vector2 start = default, end = default;
        yield return Until(Aimed(from, found => start = found));
        // What something is dragged to needn't take touches itself.
        yield return WaitFor(to);
        // Read only after the wait, which makes sure that there is a first match.
        end = _sight.Find(to)[0].Area.Center;
        yield return Drag(start, end);
    }

    /// <summary>
    /// Leaves the pointer pressed, so that a script can look at the dragged state before its
    /// "release" step.
    /// </summary>
    IEnumerable CarryThing(string name, Vector2 to, double hold)
    {
        Vector2 start = default;
        yield return Until(Aimed(name, found => start = found));
        yield return Carry(start, to, hold);
    }

    /// <summary>
    /// Makes a question for Until that remembers the point of its previous look and passes it to
    /// Aim.At. NaN equals nothing, so the first look can't pass for an unmoved one. The point is
    /// reported even when there is a problem and counts only once the wait is over.
    /// </summary>
    Func<string?> Aimed(string name, Action<Vector2> found)
    {
        // What has just appeared may be about to move.
        var last = new Vector2(float.NaN);
        return () =>
        {
            var aim = Aim.At(name, _sight, world, last);
            last = aim.Point;
            found(aim.Point);
            return aim.Problem;
        };
    }

    /// <summary>
    /// A tap is a hold of 0 seconds. The time is the game's unscaled time, so it goes on while the
    /// game's time scale is 0.
    /// </summary>
    IEnumerable Hold(Vector2 at, double seconds)
    {
        world.Input.Feed(InputEvent.Move(at));
        world.Input.Feed(InputEvent.Press(at));
        double end = world.Clock.UnscaledTime + seconds;
        // Checked after the frame, so that even a tap stays pressed for one frame and the game can
        // see it.
        do yield return null;
        while (world.Clock.UnscaledTime < end);
        world.Input.Feed(InputEvent.Release(at));
        // Lets the game handle the release before the next step looks at the result.
        yield return null;
    }

    /// <summary>Slow enough for lists to follow, with a rest at the end, so that nothing is thrown.</summary>
    /// <param name="hold">Seconds that it stays at both ends.</param>
    IEnumerable Drag(Vector2 from, Vector2 to, double hold = 0)
    {
        yield return Carry(from, to, hold);
        yield return Release();
    }

    /// <summary>
    /// Presses, waits, moves in 12 equal parts, stays for 4 more frames and waits again. With no
    /// hold that takes 17 frames.
    /// </summary>
    IEnumerable Carry(Vector2 from, Vector2 to, double hold)
    {
        const int frames = 12, rest = 4;
        world.Input.Feed(InputEvent.Move(from));
        world.Input.Feed(InputEvent.Press(from));
        // The press gets a frame of its own, so that it lands on the starting point before the
        // pointer moves.
        yield return null;
        for (double end = world.Clock.UnscaledTime + hold; world.Clock.UnscaledTime < end;) yield return null;
        for (int i = 1; i <= frames + rest; i++)
        {
            // At i = 6 the pointer is halfway, at 12 it has arrived, and from 13 to 16 the minimum
            // keeps it there.
            world.Input.Feed(InputEvent.Move(Vector2.Lerp(from, to, Math.Min(1, i / (float)frames))));
            yield return null;
        }
        for (double end = world.Clock.UnscaledTime + hold; world.Clock.UnscaledTime < end;) yield return null;
        // The release comes from a separate iterator, which has no other way to know where the
        // pointer is.
        _carriedTo = to;
    }

    IEnumerable Release()
    {
        world.Input.Feed(InputEvent.Release(_carriedTo));
        yield return null;
    }

    IEnumerable Type(string text)
    {
        // Characters fed without a focused field would have nowhere to go.
        yield return Until(() => world.Input.TextEntry is null ? "no text field has the focus: tap one first" : null);
        // By runes and not by chars, so that an emoji made of two chars arrives as one event. All
        // of them are fed in the same frame.
        foreach (var character in text.EnumerateRunes()) world.Input.Feed(InputEvent.Typed(character.ToString()));
        yield return null;
    }

    /// <summary>
    /// Down and up lie a frame apart, so that the game sees the key held.
    /// </summary>
    IEnumerable Press(Key key)
    {
        world.Input.Feed(InputEvent.KeyDown(key));
        yield return null;
        world.Input.Feed(InputEvent.KeyUp(key));
        yield return null;
    }

    /// <summary>Half a second later: by then everything has arrived that the last step has brought.</summary>
    IEnumerable ShootAtRest(string file)
    {
        // Counted in frames: 30 are half a second at 60 frames a second.
        for (int frame = 0; frame < 30; frame++) yield return null;
        yield return Shoot(file);
    }

    public IEnumerable Shoot(string file)
    {
        // Inside the iterator, so a missing window fails this step when it runs and not in
        // Prepare.
        if (window is null) throw new StepException("there is no window to see anything in");
        Screenshot? shot = null;
        // The picture comes through the callback, possibly some frames later, and the loop below
        // lets these pass.
        window.Capture(taken => shot = taken);
        while (shot is null) yield return null;
        try
        {
            shot.Save(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
        {
            throw new StepException($"the picture can't be saved: {e.Message}");
        }
    }

    IEnumerable Resize(int width, int height)
    {
        window?.Resize(width, height);
        // Picture is counted up from outside; once it differs, the new size is in effect. Without
        // a window no frame passes.
        for (int last = Picture; window is not null && Picture == last;) yield return null;
    }

    IEnumerable LogIn(string name)
    {
        // Content may take long to arrive, hence 60 seconds whatever Patience is.
        yield return Until(() => AssetManager.CurrentScene == "" ? "the game is still bringing its content" : null, 60);
        var login = new QuickLogin(name);
        var isDone = login.Run();
        // Looks at the task once a frame and doesn't block, since the login may need the game's
        // frames to get on.
        yield return Until(() => isDone.IsCompleted ? null : $"{login.Awaited} says nothing", 30);
        // The task is complete, so this doesn't wait; it throws the login's own exception if there
        // was one.
        isDone.GetAwaiter().GetResult();
    }

    IEnumerable Restart()
    {
        // Only a request: the restart is up to the code that runs the steps, and the frame below
        // gives it the chance to act.
        WantsRestart = true;
        yield return null;
    }

    void ExpectCleanLog()
    {
        // Also fails for an error from before a restart, if that was passed to the constructor.
        if (FirstError is not null) throw new StepException("the game has reported an error");
    }

    IEnumerable PrintTree(string name)
    {
        yield return WaitFor(name);
        // Of several matches only the first in tree order is printed.
        PrintTrees([_sight.Find(name)[0].Object]);
    }

    static void PrintTrees(IEnumerable<SceneObject> roots)
    {
        foreach (var root in roots) Console.Write(TreeDump.Of(root));
    }

    /// <summary>In place of whatever the game shows.</summary>
    void OpenGallery()
    {
        // Must be read before the gallery becomes active. The old scene is unloaded after that, so
        // there is an active scene throughout, and the gallery's content comes last, when its own
        // scene is in place.
        var former = world.Scenes.Active;
        world.Scenes.Activate(world.Scenes.Create("gallery"));
        world.Scenes.Unload(former);
        GalleryScreen.Show();
    }

    /// <summary>
    /// The yield break makes this an iterator, which puts the action off from Prepare until the
    /// step runs. No frame passes.
    /// </summary>
    static IEnumerable Once(Action action)
    {
        action();
        yield break;
    }
}
