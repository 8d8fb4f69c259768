/*
 * Lists the assets that the tables name, and tells whether one exists or what to write when it
 * doesn't. TableRules.CheckNames calls Exists for each named asset and Missing after a failure.
 * Characters are looked up by CharacterKind, other assets in the workspace's registry.
 */
using Kelvarin.Data;
using Kelvarin.Rules;

namespace Kelvarin.Content;

/// <summary>The assets that the tables name, with kind and purpose.</summary>
static class AssetNames
{
    public static int Print(Workspace workspace)
    {
        foreach (var kind in NamedAsset.In(new CompiledTables(workspace)).GroupBy(asset => asset.Kind).OrderBy(kind => kind.Key))
        {
            Console.WriteLine($"\n{kind.Key}");
            foreach (var asset in kind) Console.WriteLine($"  {asset.Name,-32} {asset.Purpose}");
        }
        // The result is 0 even if a listed asset doesn't exist, since nothing is looked up here.
        return 0;
    }

    /// <summary>A character is many assets below one name.</summary>
    public static bool Exists(Workspace workspace, string prefix, string name) => prefix == CharacterKind.Prefix
        ? CharacterKind.Names(workspace).Contains(name, StringComparer.OrdinalIgnoreCase)
        : workspace.Assets.Find(Asset.KeyOf(prefix, name)) is not null;

    /// <summary>The error message for a missing asset.</summary>
    public static string Missing(Workspace workspace, string prefix, string kind, string name)
    {
        // Suggestions come from names with the same prefix, so a misspelled sprite isn't answered
        // with the name of a table.
        var known = prefix == CharacterKind.Prefix
            ? CharacterKind.Names(workspace)
            : workspace.Assets.All.Where(other => other.Key.Split('.')[0] == prefix).Select(other => other.Name);
        return $"there is no {kind} \"{name}\": create it, or name another.{Spelling.Suggest(name, known)}";
    }
}
