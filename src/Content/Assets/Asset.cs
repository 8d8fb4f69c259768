using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>An asset that is compiled from source files and stored in the archive under its key.</summary>
public abstract class Asset(string prefix, string name, SourceLocation place)
{
    public string Name => name;

    /// <summary>Where it is declared in the sources.</summary>
    public SourceLocation Location => place;

    /// <summary>The name under which the game asks for it.</summary>
    public string Key { get; } = KeyOf(prefix, name);

    public static string KeyOf(string prefix, string name) => Game.Helper.getAssetName(prefix, name);

    /// <summary>Its source files. It is recompiled when one of them changes.</summary>
    public virtual IEnumerable<string> Files => [place.File];

    /// <summary>Everything else that its bytes depend on, such as the compiler's code.</summary>
    public virtual string CacheKey => CodeHash;

    /// <summary>
    /// The inputs of a <see cref="CacheKey"/> that is slow to compute. The build doesn't recompute the key while these files are unchanged.
    /// </summary>
    public virtual IEnumerable<string>? CacheKeySources => null;

    internal static string CodeHash { get; } = string.Join(' ',
        ((Type[])[typeof(Asset), typeof(Game.DatabaseHelper), typeof(Rules.CardCfg), typeof(Engine.Component), typeof(Color)])
        .Select(type => type.Module.ModuleVersionId));

    /// <summary>
    /// Stands in for the asset while trees are compiled: it has the right dimensions but no contents. Null for assets that no component
    /// references.
    /// </summary>
    public virtual IStoredReference? Placeholder => null;

    /// <summary>The bytes for the archive; called from any thread.</summary>
    public abstract byte[] Compile();
}

/// <summary>Finds all assets of one kind. Implementations are discovered automatically.</summary>
public interface IAssetKind
{
    /// <summary>Runs in every build, so it should read as few files as possible.</summary>
    IEnumerable<Asset> Find(Workspace workspace);
}
