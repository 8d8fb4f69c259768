using Microsoft.Data.Sqlite;

namespace Kelvarin.Data;

/// <summary>One connection with its prepared statements; used by one thread at a time.</summary>
sealed class StoreConnection : IDisposable
{
    const int Damaged = 11, DiskFull = 13;

    /// <summary>SQLite's error when it can't create its shared-memory file: the first thing to fail on a full disk.</summary>
    const int NoRoomToShare = 10 | 19 << 8;

    /// <summary>SQLite's error when the disk can't read a part of the file.</summary>
    const int Unreadable = 10 | 1 << 8;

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
        // SQLite checks the structure of its pages, but not the values on them.
        if (HasSums && Read("SELECT value, sum FROM rows WHERE sum NOT NULL", IsIntact).Contains(false))
            throw new StoreException($"{_file} is damaged: a value has changed", problem: StoreError.Damaged);
    }

    /// <summary>False for a store of an earlier version, whose rows have no checksums.</summary>
    public bool HasSums => Read("SELECT 1 FROM pragma_table_info('rows') WHERE name = 'sum'", _ => true).Count > 0;

    /// <summary>Throws a <see cref="StoreException"/> for a file that SQLite has silently opened only for reading.</summary>
    public void RequireWritable()
    {
        if (SQLitePCL.raw.sqlite3_db_readonly(_connection.Handle, "main") == 1)
            throw new StoreException($"{_file} can't be written: it is read-only", problem: StoreError.ReadOnly);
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
            Unreadable => Damaged,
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
