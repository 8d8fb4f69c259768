using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>All tables in one file beside the game's archive, for programs that need them without the game.</summary>
public sealed partial class TableFile : ITables
{
    const string Name = "tables";

    Dictionary<Type, object>? _byType;

    [Stored] public List<object> Tables = [];

    IEnumerable<object> ITables.All => Tables;

    public T Get<T>() where T : class => (T)(_byType ??= Tables.ToDictionary(table => table.GetType()))[typeof(T)];

    public static TableFile Read(string folder) => Serializer.Read<TableFile>(File.ReadAllBytes(Path.Combine(folder, Name)));

    public void Write(string folder) => File.WriteAllBytes(Path.Combine(folder, Name), Serializer.Write(this));
}
