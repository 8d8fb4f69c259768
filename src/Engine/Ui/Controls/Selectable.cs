using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ControlState { Normal, Highlighted, Pressed, Selected, Disabled }

public enum Transition
{
    None,

    /// <summary>The target's colour is multiplied with the state's.</summary>
    ColorTint,
    SpriteSwap,

    /// <summary>A trigger is set on the object's animator.</summary>
    Animation,
}

public sealed partial class ColorBlock
{
    [Stored] public Color NormalColor { get; set; } = Color.White;
    [Stored] public Color HighlightedColor { get; set; } = Color.White;
    [Stored] public Color PressedColor { get; set; } = new(0.9f, 0.9f, 0.9f);
    [Stored] public Color SelectedColor { get; set; } = Color.White;
    [Stored] public Color DisabledColor { get; set; } = new(0.78f, 0.78f, 0.78f, 0.5f);
    [Stored] public float ColorMultiplier { get; set; } = 1;

    /// <summary>Duration of the colour transition, in seconds.</summary>
    [Stored] public float FadeDuration { get; set; } = 0.1f;
}

/// <summary>The target's sprite for each state; where one is null, the target's own sprite shows.</summary>
public sealed partial class SpriteState
{
    [Stored] public Sprite? HighlightedSprite { get; set; }
    [Stored] public Sprite? PressedSprite { get; set; }
    [Stored] public Sprite? SelectedSprite { get; set; }
    [Stored] public Sprite? DisabledSprite { get; set; }
}

public sealed partial class AnimationTriggers
{
    [Stored] public string NormalTrigger { get; set; } = "Normal";
    [Stored] public string HighlightedTrigger { get; set; } = "Highlighted";
    [Stored] public string PressedTrigger { get; set; } = "Pressed";
    [Stored] public string SelectedTrigger { get; set; } = "Selected";
    [Stored] public string DisabledTrigger { get; set; } = "Disabled";
}

/// <summary>
/// Base of all controls: shows the pressed, selected and disabled states. A tap selects it; a press that begins to scroll a list doesn't.
/// </summary>
public partial class Selectable : UiComponent, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, ISelect, IDeselect
{
    bool _isInside, _isPressed;
    string? _trigger;

    [Stored] public Transition Transition { get; set; } = Transition.ColorTint;
    [Stored] public ColorBlock Colors { get; set; } = new();
    [Stored] public SpriteState SpriteState { get; set; } = new();
    [Stored] public AnimationTriggers AnimationTriggers { get; set; } = new();

    /// <summary>The graphic that shows the state; null means the graphic on the same object.</summary>
    [Stored] public Graphic? TargetGraphic { get; set; }

    /// <summary>The control's text or icon. It takes the alpha of the state's colour, so it fades on a disabled control.</summary>
    [Stored] public Graphic? Caption { get; set; }

    /// <summary>The scale factor while pressed.</summary>
    [Stored] public float PressedScale { get; set; } = 1;

    /// <summary>The caption's colour while the control is disabled; null only fades it.</summary>
    [Stored] public Color? DisabledCaptionColor { get; set; }

    private protected virtual Color? CaptionColor => State == ControlState.Disabled ? DisabledCaptionColor : null;

    /// <summary>The control's own flag; see also <see cref="IsInteractable"/>.</summary>
    [Stored]
    public bool Interactable
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (!value && IsRunning && IsSelected) World.Part<PointerEvents>().Select(null);
            RefreshState();
        }
    } = true;

    /// <summary>Whether the control and all canvas groups above it are interactable.</summary>
    public bool IsInteractable => Interactable && CanvasGroup.Allows(Object);

    public bool IsSelected => World.Part<PointerEvents>().Selected == Object;

    /// <summary>The state currently shown.</summary>
    public ControlState State { get; private set; }

    /// <summary>Selects the control, even before it is active. Does nothing if it is disabled.</summary>
    public void Select()
    {
        if (IsInteractable) World.Part<PointerEvents>().Select(Object);
    }

    public virtual void OnPointerDown(PointerEvent e)
    {
        if (!IsInteractable) return;
        _isPressed = true;
        RefreshState();
    }

    public virtual void OnPointerUp(PointerEvent e)
    {
        bool isTap = _isPressed && e.IsTapOn(Object);
        _isPressed = false;
        if (isTap && IsInteractable) World.Part<PointerEvents>().Select(Object, e);
        RefreshState();
    }

    public virtual void OnPointerEnter(PointerEvent e)
    {
        _isInside = true;
        RefreshState();
    }

    public virtual void OnPointerExit(PointerEvent e)
    {
        _isInside = false;
        RefreshState();
    }

    public virtual void OnSelect(PointerEvent? e) => RefreshState();
    public virtual void OnDeselect(PointerEvent? e) => RefreshState();

    protected override void OnEnable()
    {
        Show(FindState(), atOnce: true);
        if (IsSelected) OnSelect(null);
    }

    protected override void OnDisable()
    {
        _isInside = _isPressed = false;
        World.Part<PointerEvents>().ClearSelectionOf(Object);
        Show(ControlState.Normal, atOnce: true);
    }

    internal void RefreshState()
    {
        if (IsRunning && FindState() is var state && state != State) Show(state, atOnce: false);
    }

    ControlState FindState() =>
        !IsInteractable ? ControlState.Disabled
        : _isPressed ? ControlState.Pressed
        : IsSelected ? ControlState.Selected
        : _isInside ? ControlState.Highlighted
        : ControlState.Normal;

    /// <summary>Applies a state's appearance. Override it to update further parts of a control.</summary>
    protected virtual void Show(ControlState state, bool atOnce)
    {
        State = state;
        var target = TargetGraphic.Live() ?? RectTransform.Graphic ?? Get<Graphic>();
        float seconds = atOnce ? 0 : Colors.FadeDuration;
        World.Part<ControlFades>().Grow(RectTransform, state == ControlState.Pressed && PressedScale > 0 ? PressedScale : 1, seconds);
        if (Caption.Live() is { } caption)
        {
            caption.StateColor = CaptionColor;
            bool fades = caption.StateColor is null;
            World.Part<ControlFades>().Tint(caption, fades ? Color.White.WithAlpha(ColorOf(state).A) : Color.White, seconds);
        }
        switch (Transition)
        {
            case Transition.ColorTint when target is not null:
                World.Part<ControlFades>().Tint(target, ColorOf(state), seconds);
                break;
            case Transition.SpriteSwap when target is Image image:
                image.StateSprite = state switch
                {
                    ControlState.Highlighted => SpriteState.HighlightedSprite,
                    ControlState.Pressed => SpriteState.PressedSprite,
                    ControlState.Selected => SpriteState.SelectedSprite,
                    ControlState.Disabled => SpriteState.DisabledSprite,
                    _ => null,
                };
                break;
            case Transition.Animation when Get<Animator>() is { } animator:
                // If no transition took the last trigger, it would break into the new state.
                if (_trigger is not null) animator.ResetTrigger(_trigger);
                animator.SetTrigger(_trigger = state switch
                {
                    ControlState.Highlighted => AnimationTriggers.HighlightedTrigger,
                    ControlState.Pressed => AnimationTriggers.PressedTrigger,
                    ControlState.Selected => AnimationTriggers.SelectedTrigger,
                    ControlState.Disabled => AnimationTriggers.DisabledTrigger,
                    _ => AnimationTriggers.NormalTrigger,
                });
                break;
        }
    }

    Color ColorOf(ControlState state)
    {
        var color = state switch
        {
            ControlState.Highlighted => Colors.HighlightedColor,
            ControlState.Pressed => Colors.PressedColor,
            ControlState.Selected => Colors.SelectedColor,
            ControlState.Disabled => Colors.DisabledColor,
            _ => Colors.NormalColor,
        };
        float times = Colors.ColorMultiplier;
        return new(color.R * times, color.G * times, color.B * times, color.A);
    }
}
