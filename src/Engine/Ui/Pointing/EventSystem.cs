using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A scene's settings for pointers and the selection. Without one, the defaults apply and nothing is selected.</summary>
public sealed partial class EventSystem : Component
{
    /// <inheritdoc cref="PointerEvents.DragThreshold"/>
    [Stored]
    public float PixelDragThreshold
    {
        get;
        set
        {
            field = value;
            if (IsRunning) World.Part<PointerEvents>().DragThreshold = value;
        }
    } = PointerEvents.DefaultDragThreshold;

    /// <summary>The control that is selected when the scene appears: a text field then takes the first key.</summary>
    [Stored] public SceneObject? FirstSelectedGameObject { get; set; }

    protected override void OnEnable() => World.Part<PointerEvents>().DragThreshold = PixelDragThreshold;

    protected override void OnDisable() => World.Part<PointerEvents>().DragThreshold = PointerEvents.DefaultDragThreshold;

    protected override void OnFirstFrame()
    {
        var pointers = World.Part<PointerEvents>();
        if (pointers.Selected is null && FirstSelectedGameObject.Live() is { IsActivated: true } first) first.Get<Selectable>()?.Select();
    }
}
