/*
 * Builds pointer gestures from four events: move, press, release and wheel. Steps that name an
 * object pass through At, which waits until the object can be tapped and then hands its point to
 * the gesture; steps with coordinates start the gesture directly. The mouse is treated as one more
 * pointer with its own id, so mouse and fingers share Press, Move and Release. The last point of
 * each pointer is kept in _positions, because a release must happen where the pointer is. A carry
 * leaves the mouse pressed until a release follows.
 */
using System.Collections;
using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>Taps and drags with the mouse, and further fingers.</summary>
sealed class PointerSteps(Driver driver)
{
    const int MoveFrames = 12, RestFrames = 4;

    /// <summary>Seconds between the clicks of a double click.</summary>
    const double DoubleClickGap = 0.1;

    /// <summary>
    /// Last point by pointer id. A finger's entry exists only while it is down; the mouse's stays
    /// after a release, since a mouse still has a place then.
    /// </summary>
    readonly Dictionary<int, Vector2> _positions = [];

    /// <summary>
    /// With 0 seconds the press still lasts for a frame, because Press yields after its event.
    /// </summary>
    [Step("tap NAME", "a short press")]
    public IEnumerable Tap(string name) => Hold(name, 0);

    [Step("tap X Y", "the same at a point")]
    public IEnumerable Tap(Vector2 point) => Hold(point, 0);

    [Step("tap NAME twice", "a double click")]
    public IEnumerable TapTwice(string name) => At(name, DoubleClick);

    [Step("tap text TEXT...", "the same on the label that reads exactly this")]
    public IEnumerable TapText(string text) => At(previous => TapTarget.FindText(text, driver, previous), Tap);

    [Step("hold NAME SECONDS", "a long press, in the game's time")]
    public IEnumerable Hold(string name, double seconds) => At(name, point => Hold(point, seconds));

    [Step("drag NAME NAME", "presses the first, moves to the second, rests and releases")]
    public IEnumerable Drag(string from, string to) => At(from, start => DragTo(start, to));

    /// <summary>
    /// SECONDS is spent twice, before and after the movement: 2 seconds hold for 4 in all.
    /// </summary>
    [Step("drag X Y X Y [SECONDS]", "the same between points, holding for SECONDS at both ends")]
    public IEnumerable Drag(Vector2 from, Vector2 to, double seconds = 0)
    {
        yield return Carry(from, to, seconds);
        yield return Release();
    }

    [Step("carry NAME X Y SECONDS", "a drag that stays pressed")]
    public IEnumerable Carry(string name, Vector2 to, double seconds) => At(name, start => Carry(start, to, seconds));

    [Step("release", "ends a carry")]
    public IEnumerable Release() => Release(InputEvent.Mouse);

    [Step("move X Y", "moves the mouse, pressed or not")]
    public IEnumerable Move(Vector2 to) => Move(InputEvent.Mouse, to);

    [Step("move NAME", "moves the mouse onto an object")]
    public IEnumerable Move(string name) => At(name, Move);

    [Step("wheel NAME NOTCHES", "turns the wheel over an object; negative is towards the player")]
    public IEnumerable Wheel(string name, float notches) => At(name, point => Wheel(point, notches));

    [Step("wheel X Y NOTCHES", "the same at a point")]
    public IEnumerable Wheel(Vector2 point, float notches)
    {
        // The pointer is moved there first, so that the object under the mouse and the point of
        // the wheel event agree.
        Place(InputEvent.Mouse, point);
        driver.World.Input.Feed(InputEvent.Wheel(point, new(0, notches)));
        yield return null;
    }

    [Step("finger N down NAME", "puts down finger N (from 1), in addition to the mouse and other fingers")]
    public IEnumerable Press(int finger, string name) => At(name, point => Press(finger, point));

    [Step("finger N down X Y", "the same at a point")]
    public IEnumerable Press(int finger, Vector2 point)
    {
        // The move comes before the press, so that the press doesn't arrive while the pointer is
        // still known elsewhere.
        Place(finger, point);
        driver.World.Input.Feed(InputEvent.Press(point, finger));
        yield return null;
    }

    /// <summary>Slow enough for lists to follow, with a rest at the end, so that nothing is flung.</summary>
    [Step("finger N move X Y", "moves that finger")]
    public IEnumerable Move(int finger, Vector2 to)
    {
        // The mouse may not have been placed by these steps yet, so its position comes from the
        // input. A finger must be down, or PositionOf throws.
        var from = finger == InputEvent.Mouse ? driver.World.Input.MousePosition : PositionOf(finger);
        for (int frame = 1; frame <= MoveFrames + RestFrames; frame++)
        {
            // The share of the way grows by 1/12 per frame: 0.5 at frame 6 and 1 at frame 12. For
            // frames 13 to 16 Min holds it at 1, which is the rest.
            Place(finger, Vector2.Lerp(from, to, Math.Min(1, frame / (float)MoveFrames)));
            yield return null;
        }
    }

    [Step("finger N up", "lifts that finger")]
    public IEnumerable Release(int finger)
    {
        // The position is read before the entry is removed. A finger that isn't down fails here,
        // before any event is fed.
        driver.World.Input.Feed(InputEvent.Release(PositionOf(finger), finger));
        if (finger != InputEvent.Mouse) _positions.Remove(finger);
        yield return null;
    }

    /// <summary>Waits until the object can be tapped, and then runs a gesture at that point.</summary>
    public IEnumerable At(string name, Func<Vector2, IEnumerable> gesture) =>
        At(previous => TapTarget.Find(name, driver, previous), gesture);

    IEnumerable At(Func<Vector2, TapTarget> find, Func<Vector2, IEnumerable> gesture)
    {
        // No previous point: an object that has just appeared may be about to move.
        var target = new TapTarget(new(float.NaN));
        // Each poll hands the point of the previous one to find, which can so compare the two. NaN
        // equals no number, so the first poll can't pass for an unmoved object. When the wait
        // ends, target holds the point of the last poll.
        yield return driver.Until(() => (target = find(target.Point)).Problem);
        yield return gesture(target.Point);
    }

    IEnumerable Hold(Vector2 point, double seconds)
    {
        yield return Press(InputEvent.Mouse, point);
        yield return driver.Delay(seconds);
        yield return Release();
    }

    IEnumerable DoubleClick(Vector2 point)
    {
        yield return Tap(point);
        // Counted from after the first release, so the two clicks stay separate but close.
        yield return driver.Delay(DoubleClickGap);
        yield return Tap(point);
    }

    IEnumerable DragTo(Vector2 start, string name)
    {
        // A drop target needn't take taps itself.
        yield return driver.Until(driver.Steps<ScreenSteps>().IsVisible(name));
        // The wait above ensures a match; with several of that name the first one is taken.
        yield return Drag(start, driver.Visible.Find(name)[0].Area.Center);
    }

    /// <summary>
    /// Ends without a release, which is left to the caller or to a later step.
    /// </summary>
    IEnumerable Carry(Vector2 from, Vector2 to, double seconds)
    {
        yield return Press(InputEvent.Mouse, from);
        yield return driver.Delay(seconds);
        yield return Move(to);
        yield return driver.Delay(seconds);
    }

    /// <summary>
    /// Memory and event are kept together here: a pointer moved without this would later be dragged
    /// or released from an old point.
    /// </summary>
    void Place(int pointer, Vector2 point)
    {
        _positions[pointer] = point;
        driver.World.Input.Feed(InputEvent.Move(point, pointer));
    }

    Vector2 PositionOf(int finger) =>
        _positions.TryGetValue(finger, out var position) ? position : throw new StepException("that finger is not down");
}
