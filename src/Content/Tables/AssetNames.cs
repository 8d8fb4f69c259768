using Kelvarin.Data;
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
                bool isThere = Exists(workspace, asset.Key.Split('.')[0], asset.Name);
                if (!isThere) missing++;
                if (!isThere || !onlyMissing) Console.WriteLine($"  {(isThere ? ' ' : '-')} {asset.Name,-32} {asset.Purpose}");
            }
        }
        Console.WriteLine($"\n{missing} of {all} are missing.");
        return 0;
    }

    /// <summary>A character is many assets below one name.</summary>
    public static bool Exists(Workspace workspace, string prefix, string name) => prefix == CharacterKind.Prefix
        ? CharacterKind.Names(workspace).Contains(name, StringComparer.OrdinalIgnoreCase)
        : workspace.Assets.Find(Asset.KeyOf(prefix, name)) is not null;

    /// <summary>The error message for a missing asset.</summary>
    public static string Missing(Workspace workspace, string prefix, string kind, string name)
    {
        var known = prefix == CharacterKind.Prefix
            ? CharacterKind.Names(workspace)
            : workspace.Assets.All.Where(other => other.Key.Split('.')[0] == prefix).Select(other => other.Name);
        return $"there is no {kind} \"{name}\": create it, or name another.{Spelling.Suggest(name, known)}";
    }
}
