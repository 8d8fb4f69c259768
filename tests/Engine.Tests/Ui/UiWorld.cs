using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

/// <summary>A world with one overlay canvas, a time that is moved by hand, and fingers.</summary>
public abstract class UiWorld : TestWorld
{
    protected UiWorld()
    {
        Root = new SceneObject("canvas");
        Root.Add<Canvas>();
    }

    protected SceneObject Root { get; }
    protected PointerEvents Pointers => World.Part<PointerEvents>();

    /// <summary>A picture whose lower left corner lies at this place of its parent.</summary>
    protected static T Add<T>(string name, SceneObject parent, Rect area) where T : Component, new()
    {
        var made = new SceneObject(name, parent);
        var rect = made.Add<RectTransform>();
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = default;
        (rect.SizeDelta, rect.AnchoredPosition) = (area.Size, area.Min);
        if (!typeof(T).IsAssignableTo(typeof(Graphic))) made.Add<Image>();
        return made.Add<T>();
    }

    protected void Feed(params ReadOnlySpan<InputEvent> events)
    {
        foreach (var input in events) World.Input.Feed(input);
        Frames();
    }

    protected void Tap(Vector2 point) => Feed(InputEvent.Press(point), InputEvent.Release(point));

    /// <summary>Presses, moves in steps of one frame each, and keeps holding.</summary>
    protected void Drag(Vector2 from, Vector2 to, int steps = 8)
    {
        Feed(InputEvent.Press(from));
        for (int i = 1; i <= steps; i++) Feed(InputEvent.Move(Vector2.Lerp(from, to, i / (float)steps)));
    }

    protected DrawQueue Draw()
    {
        var queue = new DrawQueue();
        World.Draw(queue);
        return queue;
    }
}
