namespace Kelvarin.Game;

/// <summary>The voice clips that the content build makes from lines of dialogue. Each has a text asset of the same name.</summary>
public static class SpokenLine
{
    /// <summary>Starts the name of every such clip.</summary>
    public const string Prefix = "line_";

    /// <summary>The words of a clip, for the bubble that plays it. Empty for any other sound.</summary>
    public static string TextOf(string clipName, IAssetRoot? assetRoot) =>
        clipName.StartsWith(Prefix, StringComparison.Ordinal) ? clipName.LoadTextAsset(assetRoot) : "";
}
