namespace Kelvarin.Engine;

/// <summary>Tells when it is tapped.</summary>
public class Button : Selectable, IPointerClick
{
    /// <summary>Code may fire it as well.</summary>
    public Signal Clicked { get; } = new();

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (IsInteractable) Clicked.Invoke();
    }
}
