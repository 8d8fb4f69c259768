using Kelvarin.Data;
using Microsoft.Data.Sqlite;

namespace Kelvarin.Content;

/// <summary>Does the one-time initialization that a build needs later on idle cores, while the sources are still being read.</summary>
static class WarmUp
{
    public static void Start()
    {
        Task.Run(DescribeStoredTypes);
        Task.Run(LoadSqlite);
    }

    static void DescribeStoredTypes()
    {
        System.Runtime.CompilerServices.RuntimeHelpers.RunClassConstructor(typeof(Workspace).TypeHandle);
        Parallel.ForEach(StoredType.Names, name => _ = StoredType.Find(name)!.Members.Length);
    }

    static void LoadSqlite()
    {
        using var connection = new SqliteConnection("Data Source=:memory:");
        connection.Open();
    }
}
