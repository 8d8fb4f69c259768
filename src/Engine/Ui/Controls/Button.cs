using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A control that raises <see cref="Clicked"/> when it is tapped.</summary>
public partial class Button : Selectable, IPointerClick
{
    /// <summary>Enter presses this button while its dialog is on top. It has the main colour.</summary>
    [Stored] public bool IsDefault { get; set; }

    /// <summary>
    /// A double click raises <see cref="Clicked"/> once. For a button that pays, uses up a try, or does something else after the first
    /// click.
    /// </summary>
    [Stored] public bool IgnoresDoubleClick { get; set; }

    /// <summary>Raised on a tap; code may invoke it too.</summary>
    public Signal Clicked { get; } = new();

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (!IsInteractable) return;
        if (IgnoresDoubleClick) World.Part<PointerEvents>().EndClick();
        Clicked.Invoke();
    }
}
