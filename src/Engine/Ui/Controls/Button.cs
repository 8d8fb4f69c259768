namespace Kelvarin.Engine;

/// <summary>A control that raises <see cref="Clicked"/> when it is tapped.</summary>
public class Button : Selectable, IPointerClick
{
    /// <summary>Raised on a tap; code may invoke it too.</summary>
    public Signal Clicked { get; } = new();

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (IsInteractable) Clicked.Invoke();
    }
}
