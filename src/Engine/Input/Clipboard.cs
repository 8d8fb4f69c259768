namespace Kelvarin.Engine;

/// <summary>The clipboard. This base class keeps the text in memory; a window replaces it with the system clipboard.</summary>
public class Clipboard
{
    public virtual string Text { get; set; } = "";
}
