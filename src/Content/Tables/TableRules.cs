using Kelvarin.Rules;

namespace Kelvarin.Content;

/// <summary>What must hold between tables: the checks that stand beside their classes, with the lines that are to blame.</summary>
public static class TableRules
{
    public static void Check(Workspace workspace)
    {
        // One mistake in a file would only bring a dozen more here.
        if (workspace.Problems.All.Any(problem => problem.Place.File.StartsWith(TableKind.Folder, StringComparison.Ordinal))) return;
        var tables = new CompiledTables(workspace);
        try
        {
            foreach (var fault in TableFaults.Of(tables).All) workspace.Problems.Add(tables.PlaceOf(fault.Row, fault.Member), fault.Message);
            var missing = NamedAsset.In(tables).Where(asset => !AssetNames.IsThere(workspace, asset)).ToArray();
            if (workspace.IsComplete)
                foreach (var asset in missing) workspace.Problems.Add(tables.PlaceOf(asset.Row), $"there is no {asset.Kind} \"{asset.Name}\": make it, or name another");
            else if (missing.Length > 0) Console.WriteLine($"Content: {missing.Length} assets that the tables name are still to be made; \"assets --missing\" lists them");
        }
        catch (ContentException e)
        {
            workspace.Problems.Add(e.Problem.Place, e.Problem.Message);
        }
    }
}

sealed class CompiledTables(Workspace workspace) : ITables
{
    readonly TableAsset[] _assets = [.. workspace.Assets.All.OfType<TableAsset>().Where(asset => asset.Table is not null)];

    public IEnumerable<object> All => _assets.Select(asset => asset.Table!);

    public T Get<T>() where T : class =>
        _assets.Select(asset => asset.Table).OfType<T>().FirstOrDefault() ?? throw new ContentException(new($"{TableKind.Folder}{typeof(T).Name}.json", 0), "the game needs this table: write it");

    public Place PlaceOf(object row, string? member = null)
    {
        if (Array.Find(_assets, asset => asset.LineOf(row) > 0) is not { } asset) return new(TableKind.Folder, 0);
        int from = asset.LineOf(row);
        if (member is null) return new(asset.Place.File, from);
        // A table may lie in several files; a row stands in one.
        foreach (string file in row == asset.Table ? asset.Sources : [asset.Place.File])
        {
            string[] lines = workspace.Content.ReadText(file).Split('\n');
            int line = Array.FindIndex(lines, Math.Min(from - 1, lines.Length), text => text.Contains($"\"{member}\"", StringComparison.Ordinal));
            if (line >= 0) return new(file, line + 1);
        }
        return new(asset.Place.File, from);
    }
}
