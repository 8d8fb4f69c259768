using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>Something that is made from source files and goes into the archive under its key.</summary>
public abstract class Asset(string prefix, string name, SourceLocation place)
{
    public string Name => name;

    /// <summary>Where an author finds it.</summary>
    public SourceLocation Location => place;

    /// <summary>The name under which the game asks for it.</summary>
    public string Key { get; } = KeyOf(prefix, name);

    public static string KeyOf(string prefix, string name) => Game.Helper.getAssetName(prefix, name);

    /// <summary>The files that it is made from. It is made again when one of them changes.</summary>
    public virtual IEnumerable<string> Files => [place.File];

    /// <summary>Whatever else its bytes depend on, such as the code that makes them.</summary>
    public virtual string CacheKey => CodeHash;

    /// <summary>
    /// For a <see cref="CacheKey"/> that takes long to work out: the files that it came from. The build remembers them and doesn't ask
    /// for the stamp again while they stay as they are.
    /// </summary>
    public virtual IEnumerable<string>? CacheKeySources => null;

    internal static string CodeHash { get; } = string.Join(' ',
        ((Type[])[typeof(Asset), typeof(Game.DatabaseHelper), typeof(Rules.CardCfg), typeof(Engine.Component), typeof(Color)])
        .Select(type => type.Module.ModuleVersionId));

    /// <summary>
    /// What stands for it in trees while they are compiled: it needs the right measures and no contents. Null for what no component names.
    /// </summary>
    public virtual IStoredReference? Placeholder => null;

    /// <summary>The bytes for the archive; called from any thread.</summary>
    public abstract byte[] Compile();
}

/// <summary>Finds all assets of a kind. Every class that implements it takes part by itself.</summary>
public interface IAssetKind
{
    /// <summary>As few files as possible are read here: it happens in every build.</summary>
    IEnumerable<Asset> Find(Workspace workspace);
}
