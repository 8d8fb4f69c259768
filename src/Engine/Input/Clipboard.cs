namespace Kelvarin.Engine;

/// <summary>Text to copy and paste; kept by the game itself until a window brings the system's.</summary>
public class Clipboard
{
    public virtual string Text { get; set; } = "";
}
