using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>
/// A configuration object: "Name.json" and any "Name.Part.json" hold the class Name. Several objects of one class stand in a folder
/// that is called like it, each under its own name.
/// </summary>
public sealed class TableAsset(Workspace workspace, string name, string type, string[] files) : Asset("cfg", name, new(files[0], 0))
{
    readonly Lazy<(object Table, TableReader Lines)?> _read = new(() => Read(workspace, type, files));

    public override IEnumerable<string> Files => [.. files, Palette.File];

    /// <summary>The files in which its members are written.</summary>
    public IReadOnlyList<string> Sources => files;

    /// <summary>Null when it has no class.</summary>
    public object? Table => _read.Value?.Table;

    /// <summary>Where a row of the table was written; 0 for a row of another one.</summary>
    public int LineOf(object row) => _read.Value?.Lines.LineOf(row) ?? 0;

    public override byte[] Compile() => Table is { } table
        ? Serializer.Write(table)
        : throw new ContentException(
            Location, $"there is no class {type}: a table's file must be named after its class.{Spelling.Suggest(type, StoredType.Names)}");

    static (object, TableReader)? Read(Workspace workspace, string type, string[] files)
    {
        if (StoredType.Find(type) is not { CanCreate: true } stored) return null;
        object table = stored.Create();
        var reader = new TableReader(new ValueReader(workspace.Palette));
        foreach (string file in files)
        {
            int known = reader.Errors.Count;
            reader.Read(table, workspace.Content.ReadBytes(file));
            foreach (var mistake in reader.Errors.Skip(known)) workspace.Problems.Add(new(file, mistake.Line), mistake.Message);
        }
        return (table, reader);
    }
}

sealed class TableKind : IAssetKind
{
    public const string Folder = "tables/";

    public IEnumerable<Asset> Find(Workspace workspace)
    {
        foreach (var table in workspace.Content.Files(Folder, "*.json").GroupBy(file => file[Folder.Length..].Split('.')[0]))
        {
            string[] path = table.Key.Split('/');
            yield return new TableAsset(workspace, path[^1], path[0], [.. table]);
        }
    }
}
