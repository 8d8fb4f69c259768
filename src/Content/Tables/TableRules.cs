using Kelvarin.Data;
using Kelvarin.Rules;

namespace Kelvarin.Content;

/// <summary>Runs the table checks that are declared beside the table classes, and reports problems with their source lines.</summary>
public static class TableRules
{
    public static void Check(Workspace workspace) => Look(workspace, tables =>
    {
        tables.RequireAll();
        foreach (var fault in TableProblems.Of(tables).All) workspace.Problems.Add(tables.PlaceOf(fault.Row, fault.Member), fault.Message);
    });

    /// <summary>Checks that the assets which the tables name exist.</summary>
    public static void CheckNames(Workspace workspace) => Look(workspace, tables =>
    {
        foreach (var asset in NamedAsset.In(tables))
        {
            string prefix = asset.Key.Split('.')[0];
            if (!AssetNames.Exists(workspace, prefix, asset.Name))
            {
                workspace.Problems.Add(tables.PlaceOf(asset.Row, asset.Member.Name),
                    AssetNames.Missing(workspace, prefix, asset.Kind, asset.Name));
            }
        }
    });

    /// <summary>Skipped after an error in a table file, which would only cause follow-up errors.</summary>
    static void Look(Workspace workspace, Action<CompiledTables> check)
    {
        if (workspace.Problems.All.Any(problem => problem.Location.File.StartsWith(TableKind.Folder, StringComparison.Ordinal))) return;
        workspace.Problems.Try(new(TableKind.Folder, 0), () => check(new CompiledTables(workspace)));
    }
}

sealed class CompiledTables(Workspace workspace) : ITables
{
    readonly TableAsset[] _assets =
        [.. workspace.Assets.All.OfType<TableAsset>().AsParallel().AsOrdered().Where(asset => asset.Table is not null)];

    public IEnumerable<object> All => _assets.Select(asset => asset.Table!);

    public T Get<T>() where T : class => (T)Get(typeof(T));

    object Get(Type type) =>
        _assets.Select(asset => asset.Table).FirstOrDefault(type.IsInstanceOfType)
        ?? throw new ContentException(new($"{TableKind.Folder}{type.Name}.json", 0), "the game needs this table: write it");

    /// <summary>
    /// Every class named "…Cfg" or "…Cfgs" that isn't part of another one needs a table, or the game would fail when it loads it.
    /// </summary>
    public void RequireAll()
    {
        var classes = StoredType.Names.Select(name => StoredType.Find(name)!)
            .Where(type => type.Type.Assembly == typeof(ITables).Assembly)
            .ToArray();
        var parts = classes.SelectMany(type => type.Members.ToArray())
            .SelectMany(member => Within(member.Type))
            .Where(part => part != typeof(object))
            .ToHashSet();
        foreach (var type in classes)
            if (type.CanCreate && type.Name.TrimEnd('s').EndsWith("Cfg", StringComparison.Ordinal)
                && !parts.Any(part => part.IsAssignableFrom(type.Type)))
            {
                Get(type.Type);
            }
    }

    static IEnumerable<Type> Within(Type type) =>
        type.IsArray ? Within(type.GetElementType()!) : type.IsGenericType ? type.GenericTypeArguments.SelectMany(Within) : [type];

    public SourceLocation PlaceOf(object row, string? member = null)
    {
        if (Array.Find(_assets, asset => asset.LineOf(row) > 0) is not { } asset) return new(TableKind.Folder, 0);
        int from = asset.LineOf(row);
        if (member is null) return new(asset.Location.File, from);
        // A table may span several files; a row is in one.
        foreach (string file in row == asset.Table ? asset.Sources : [asset.Location.File])
        {
            string[] lines = workspace.Content.ReadText(file).Split('\n');
            int line = Array.FindIndex(lines, Math.Min(from - 1, lines.Length),
                text => text.Contains($"\"{member}\"", StringComparison.Ordinal));
            if (line >= 0) return new(file, line + 1);
        }
        return new(asset.Location.File, from);
    }
}
