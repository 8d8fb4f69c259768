namespace Kelvarin.Content;

sealed record PreviewOptions(string Content, string Name)
{
    /// <summary>A picture file instead of a window.</summary>
    public string? Shot { get; init; }
    public int Width { get; init; } = 720;
    public bool Boxes { get; init; }
    public bool Tree { get; init; }

    /// <summary>Names of objects that the game would show later, such as a window's second page.</summary>
    public string[] Opened { get; init; } = [];
}
