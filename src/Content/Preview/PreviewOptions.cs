namespace Kelvarin.Content;

sealed record PreviewOptions(string Content, string Name)
{
    /// <summary>A picture file instead of a window.</summary>
    public string? Shot { get; init; }
    public int Width { get; init; } = 720;
    public bool Boxes { get; init; }
    public bool Tree { get; init; }
}
