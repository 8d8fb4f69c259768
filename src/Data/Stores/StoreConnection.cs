using Microsoft.Data.Sqlite;

namespace Kelvarin.Data;

/// <summary>One connection with its prepared statements; used by one thread at a time.</summary>
sealed class StoreConnection : IDisposable
{
    const int Damaged = 11, DiskFull = 13;

    /// <summary>SQLite's error when it can't create its shared-memory file: the first thing to fail on a full disk.</summary>
    const int NoRoomToShare = 10 | 19 << 8;

    /// <summary>SQLite's errors when the disk can't read a part of the file; the second comes from the file system.</summary>
    const int Unreadable = 10 | 1 << 8, UnreadableSector = 10 | 33 << 8;

    readonly SqliteConnection _connection;
    readonly Dictionary<string, SqliteCommand> _commands = [];
    readonly string _file;

    static StoreConnection()
    {
        // The library's pool has a timer that never ends. It would keep the game in memory that opens the first store.
        using (ExecutionContext.SuppressFlow()) SqliteConnection.ClearAllPools();
    }

    public StoreConnection(string file)
    {
        _file = file;
        // The library's own pool would keep the files open after the store is closed.
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        try
        {
            _connection.Open();
            Run("PRAGMA busy_timeout = 30000");
        }
        catch (SqliteException e)
        {
            _connection.Dispose();
            throw Failure(e);
        }
    }

    /// <summary>Throws a <see cref="StoreException"/> unless everything in this file can be read.</summary>
    public static void Check(string file)
    {
        using var connection = new StoreConnection(file);
        connection.Check();
    }

    /// <inheritdoc cref="Check(string)"/>
    public void Check()
    {
        string result = Read("PRAGMA quick_check(1)", row => row.GetString(0))[0];
        if (result != "ok") throw new StoreException($"{_file} is damaged: {result}", problem: StoreError.Damaged);
        // SQLite checks the structure of its pages, but neither the names of the columns nor the values on them.
        var (columns, expected) = (Columns, ExpectedColumns());
        if (columns.Except(expected).FirstOrDefault() is { } unknown && expected.Except(columns).Any())
            throw new StoreException($"{_file} is damaged: a column is now called {unknown}", problem: StoreError.Damaged);
        if (HasSums && Read("SELECT value, sum FROM rows WHERE sum NOT NULL", IsIntact).Contains(false))
            throw new StoreException($"{_file} is damaged: a value has changed", problem: StoreError.Damaged);
    }

    /// <summary>Creates the tables and columns that a new store or one of an earlier version lacks.</summary>
    public void CreateTables()
    {
        Run("""
            CREATE TABLE IF NOT EXISTS rows
                (tbl TEXT NOT NULL, key NOT NULL, value BLOB NOT NULL, sum INTEGER, PRIMARY KEY (tbl, key)) WITHOUT ROWID
            """);
        if (!HasSums) Run("ALTER TABLE rows ADD COLUMN sum INTEGER");
        Run("CREATE TABLE IF NOT EXISTS numbers (tbl TEXT NOT NULL PRIMARY KEY, last INTEGER NOT NULL)");
        Run("CREATE TABLE IF NOT EXISTS blobs (name TEXT NOT NULL PRIMARY KEY, value BLOB NOT NULL)");
    }

    /// <summary>False for a store of an earlier version, whose rows have no checksums.</summary>
    bool HasSums => Columns.Contains("rows.sum");

    /// <summary>Of all tables, such as "rows.key".</summary>
    List<string> Columns =>
        Read("SELECT t.name || '.' || c.name FROM sqlite_schema t, pragma_table_info(t.name) c", row => row.GetString(0));

    static List<string> ExpectedColumns()
    {
        using var store = new StoreConnection(":memory:");
        store.CreateTables();
        return store.Columns;
    }

    /// <summary>Throws a <see cref="StoreException"/> for a file that SQLite has silently opened only for reading.</summary>
    public void RequireWritable()
    {
        if (SQLitePCL.raw.sqlite3_db_readonly(_connection.Handle, "main") == 1)
            throw new StoreException($"{_file} can't be written: it is read-only", problem: StoreError.ReadOnly);
        // The file may be writable while its journals are not.
        Run("BEGIN IMMEDIATE");
        Run("ROLLBACK");
    }

    static bool IsIntact(SqliteDataReader row) => Checksum.Of(row.GetFieldValue<byte[]>(0)) == row.GetInt64(1);

    /// <summary>Runs a statement; its parameters are $1, $2, … in the order of the arguments.</summary>
    public void Run(string sql, params ReadOnlySpan<object> values)
    {
        var command = Command(sql, values);
        try
        {
            command.ExecuteNonQuery();
        }
        catch (SqliteException e)
        {
            throw Failure(e);
        }
        finally
        {
            // A cached statement must not keep the last blob alive.
            foreach (SqliteParameter parameter in command.Parameters) parameter.Value = null;
        }
    }

    public List<T> Read<T>(string sql, Func<SqliteDataReader, T> row, params ReadOnlySpan<object> values)
    {
        try
        {
            using var reader = Command(sql, values).ExecuteReader();
            var rows = new List<T>();
            while (reader.Read()) rows.Add(row(reader));
            return rows;
        }
        catch (SqliteException e)
        {
            throw Failure(e);
        }
    }

    SqliteCommand Command(string sql, ReadOnlySpan<object> values)
    {
        if (!_commands.TryGetValue(sql, out var command))
        {
            command = _connection.CreateCommand();
            command.CommandText = sql;
            for (int i = 0; i < values.Length; i++) command.Parameters.Add(new SqliteParameter { ParameterName = $"${i + 1}" });
            _commands.Add(sql, command);
        }
        for (int i = 0; i < values.Length; i++) command.Parameters[i].Value = values[i];
        return command;
    }

    StoreException Failure(SqliteException e)
    {
        int code = e.SqliteExtendedErrorCode switch
        {
            NoRoomToShare => DiskFull,
            Unreadable or UnreadableSector => Damaged,
            _ => e.SqliteErrorCode,
        };
        return code switch
        {
            5 or 6 => new($"{_file} is in use by another program", e, StoreError.InUse),
            8 => new($"{_file} can't be written: it is read-only", e, StoreError.ReadOnly),
            10 => new($"{_file} can't be read or written: {e.Message}", e),
            Damaged or 26 => new($"{_file} is damaged or doesn't belong to this game", e, StoreError.Damaged),
            DiskFull => new($"the disk is full: {_file} can't grow", e, StoreError.DiskFull),
            14 => new($"{_file} can't be opened", e),
            _ => new($"{_file}: {e.Message}", e),
        };
    }

    public void Dispose()
    {
        foreach (var command in _commands.Values) command.Dispose();
        _connection.Dispose();
    }
}
