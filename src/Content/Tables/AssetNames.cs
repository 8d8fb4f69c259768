using Kelvarin.Rules;

namespace Kelvarin.Content;

/// <summary>Prints the assets that the tables name, with kind and purpose: what is still to be drawn, played or written.</summary>
static class AssetNames
{
    public static int Print(Workspace workspace, bool onlyMissing)
    {
        var tables = new CompiledTables(workspace);
        int missing = 0, all = 0;
        foreach (var kind in NamedAsset.In(tables).GroupBy(asset => asset.Kind).OrderBy(kind => kind.Key))
        {
            Console.WriteLine($"\n{kind.Key}");
            foreach (var asset in kind)
            {
                all++;
                bool isThere = IsThere(workspace, asset);
                if (!isThere) missing++;
                if (!isThere || !onlyMissing) Console.WriteLine($"  {(isThere ? ' ' : '-')} {asset.Name,-32} {asset.Purpose}");
            }
        }
        Console.WriteLine($"\n{missing} of {all} are missing.");
        return 0;
    }

    /// <summary>Films lie beside the archive; a character is many assets below one name.</summary>
    public static bool IsThere(Workspace workspace, NamedAsset asset) => asset.Kind switch
    {
        "film" => workspace.Assets.Find(Asset.KeyOf(FilmAsset.Prefix, asset.Name)) is not null,
        "character" => workspace.Assets.All.Any(other => other.Key.StartsWith(asset.Key + ".", StringComparison.Ordinal)),
        _ => workspace.Assets.Find(asset.Key) is not null,
    };
}
