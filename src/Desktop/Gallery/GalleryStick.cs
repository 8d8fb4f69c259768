using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Gallery;

/// <summary>The game's <see cref="JoyStick"/> and its action key, at the bottom of a gallery page.</summary>
sealed class GalleryStick : Component
{
    Action<Vector2> _move = null!;

    /// <summary>Returns the action key.</summary>
    /// <param name="move">Gets the direction times the strength in every frame, and zero when the stick is released.</param>
    public static Button Add(SceneObject page, string keyCaption, Action<Vector2> move)
    {
        var root = page.Box("stick", 0, 1250, 1080, 380);
        root.IsActive = false;
        var room = root.Box("room", 0, 0, 540, 380);
        room.Add<CanvasGroup>();
        var pad = room.Area("base", 60, 110, 240, 240, new Shape(120, Look.Slate, Look.Slate)).Object;
        pad.Rect!.CenterPivot();
        var knob = pad.Area("knob", 64, 64, 112, 112, new Shape(56, Look.Mist, Look.Haze)).Object;
        knob.Rect!.Middle();
        new SceneObject("touch area", knob).Add<RectTransform>().Object.Add<Image>().Color = Color.Clear;
        knob.Add<StickButton>();
        var button = root.Button("action", keyCaption, 772, 214, 260, Parts.MainButton, () => { });
        var key = root.Add<JoyStick>().Key = button.Object.Add<StickKey>();
        root.Add<GalleryStick>()._move = move;
        root.IsActive = true;
        key.ActiveStateChanged(true);
        return button;
    }

    protected override void OnEnable()
    {
        JoyStick.OnStickMove = (direction, strength) => _move(direction * strength);
        JoyStick.OnStickMoveEnd = () => _move(Vector2.Zero);
    }

    protected override void OnDisable() => (JoyStick.OnStickMove, JoyStick.OnStickMoveEnd) = (null, null);
}
