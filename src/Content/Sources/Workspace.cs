using System.Runtime.CompilerServices;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Everything that is known about the sources in one run of the compiler.</summary>
public sealed class Workspace
{
    static Workspace()
    {
        // Names of components are only known of assemblies that have been used.
        foreach (var assembly in (ReadOnlySpan<System.Reflection.Assembly>)[typeof(Component).Assembly, typeof(Game.DatabaseHelper).Assembly, typeof(Rules.CardCfg).Assembly])
            RuntimeHelpers.RunModuleConstructor(assembly.ManifestModule.ModuleHandle);
    }

    public Workspace(ContentFolder content)
    {
        Content = content;
        Palette = new Palette(content, Problems);
        Parts = new PartBook(content, Problems);
        Assets = new AssetBook(this);
    }

    public ContentFolder Content { get; }
    public Problems Problems { get; } = new();
    public Palette Palette { get; }
    public AssetBook Assets { get; }
    internal PartBook Parts { get; }

    /// <summary>Changes with everything that any template may use.</summary>
    internal string TreeStamp => LazyInitializer.EnsureInitialized(ref field, () => string.Join('\n',
    [
        .. Content.Files("parts", "*.xml").Append(Palette.File).Where(Content.Has).Select(Content.Fingerprint),
        .. Assets.All.OrderBy(asset => asset.Key, StringComparer.Ordinal).Select(asset => asset is { Key: ['s', 'p', 'r', '.', ..], StandIn: Sprite sprite } ? $"{asset.Key} {sprite.NaturalSize} {sprite.Border}" : asset.Key),
    ]));
}
