/*
 * Fills an existing object from JSON in one forward pass and gathers the mistakes with their
 * lines. Read hands the root to Members; from there Set and Entry pass values to Value, which
 * recurses through Members, List or Map. Each starts on the first token of its value and ends on
 * the last. A bad value throws to the nearest Set or Entry, which reports it and skips it, while
 * malformed JSON ends the file. Names, lines and mistakes build up over calls to Read, so one
 * reader serves one table.
 */
using System.Collections;
using System.Runtime.CompilerServices;
using System.Text;
using System.Text.Json;

namespace Kelvarin.Data;

/// <summary>An error in a table's file.</summary>
public readonly record struct TableError(int Line, string Message);

/// <summary>
/// Reads a table from JSON: members by name, rows as objects, and strings for whatever <see cref="StoredText"/> parses. "$type" names the
/// class of a row that derives from the declared one.
/// </summary>
public sealed class TableReader(StoredText values)
{
    const string Kind = "$type";

    readonly List<TableError> _mistakes = [];
    /// <summary>
    /// Compares by reference, so that two rows with equal content keep their own lines.
    /// </summary>
    readonly Dictionary<object, int> _lines = new(ReferenceEqualityComparer.Instance);

    /// <summary>The table's members that have been set, across all its files.</summary>
    readonly HashSet<string> _given = [];
    byte[] _json = [];
    /// <summary>
    /// How many bytes of the current file have their line breaks counted in _line.
    /// </summary>
    long _counted;
    int _line;

    public IReadOnlyList<TableError> Errors => _mistakes;

    /// <summary>Returns the line of a table or one of its rows; 0 for any other object.</summary>
    public int LineOf(object row) => _lines.GetValueOrDefault(row);

    /// <summary>Reads one file into the table, which may be split over several. Errors are collected, not thrown.</summary>
    public void Read(object table, byte[] json)
    {
        // Skip the byte order mark that some editors write.
        if (json is [0xEF, 0xBB, 0xBF, ..]) json = json[3..];
        (_json, _counted, _line) = (json, 0, 1);
        var reader = new Utf8JsonReader(
            json, new JsonReaderOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        try
        {
            reader.Read();
            if (reader.TokenType == JsonTokenType.StartObject) Members(ref reader, table, _given);
            else Add(reader, "a table must start with {");
            // Throws if anything follows the table.
            reader.Read();
        }
        catch (JsonException e)
        {
            // The exception appends its own position, which is cut off here. Its line number
            // starts at 0, hence the 1 added below.
            string message = e.Message.Split(" LineNumber")[0];
            _mistakes.Add(new((int)(e.LineNumber ?? 0) + 1, $"invalid JSON: {message}"));
        }
    }

    void Members(ref Utf8JsonReader reader, object target, HashSet<string> seen)
    {
        var type = StoredType.Of(target);
        // When a second file continues the same table, the line from the first one stays.
        _lines.TryAdd(target, LineAt(reader));
        while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
        {
            string name = reader.GetString()!;
            // A repeated name is only reported: its value is still read, and replaces the earlier
            // one if it is valid.
            if (!seen.Add(name)) Add(reader, $"{name} appears twice: remove one");
            // KindOf read this from a copy of the reader, so the name comes by again and its value
            // is passed over.
            if (name == Kind)
            {
                reader.Read();
                continue;
            }
            var member = type.Member(name);
            if (member is null) Add(reader, NoMember(type, name));
            reader.Read();
            // Skip passes over a whole object or list, so that the names inside aren't taken for
            // members of the target.
            if (member is null) reader.Skip();
            else Set(ref reader, target, member);
        }
    }

    void Set(ref Utf8JsonReader reader, object target, StoredMember member)
    {
        // The reader is a struct, so this copy keeps the position. After a failure somewhere
        // inside the value, going back and skipping from its start lands on its end, and the next
        // member follows.
        var at = reader;
        try
        {
            // The current value goes along so that a nested object can be filled in place.
            member.Set(target, Value(ref reader, member.Type, member.Get(target)));
        }
        catch (Exception e)
            when (e is FormatException or ArgumentException or StoredException or InvalidCastException or NullReferenceException)
        {
            Add(at, $"{member.Name}: {(e is NullReferenceException ? "it can't be null" : e.Message)}");
            reader = at;
            reader.Skip();
        }
    }

    object? Value(ref Utf8JsonReader reader, Type type, object? current)
    {
        switch (reader.TokenType)
        {
            case JsonTokenType.Null:
                return StoredText.ElementOf(type) is null ? null : throw new FormatException("an empty list is written []");
            case JsonTokenType.StartArray:
                return List(ref reader, type);
            case JsonTokenType.StartObject when typeof(IDictionary).IsAssignableFrom(type):
                return Map(ref reader, type);
            case JsonTokenType.StartObject:
                var kind = KindOf(reader, Nullable.GetUnderlyingType(type) ?? type);
                // An existing object of exactly this class is kept, with the members that the file
                // leaves out. Another class or a value type starts anew.
                object made = current?.GetType() == kind.Type && !kind.Type.IsValueType ? current : kind.Create();
                Members(ref reader, made, []);
                return made;
            case JsonTokenType.String:
                return type == typeof(string) ? reader.GetString() : values.Read(type, reader.GetString()!);
            default:
                // Numbers, true and false go to the parser as they are written, so 12 and "12"
                // read alike, except that a string member demands the quotes.
                string text = Encoding.UTF8.GetString(reader.ValueSpan);
                return type == typeof(string)
                    ? throw new FormatException($"expected a string, found {text}: put it in quotes")
                    : values.Read(type, text);
        }
    }

    object List(ref Utf8JsonReader reader, Type type)
    {
        var element = StoredText.ElementOf(type) ?? throw new FormatException($"expected a {type.Name}, found a list");
        var all = new List<object?>();
        while (reader.Read() && reader.TokenType != JsonTokenType.EndArray) all.Add(Entry(ref reader, element));
        return StoredText.MakeList(type, element, all);
    }

    object Map(ref Utf8JsonReader reader, Type type)
    {
        var map = (IDictionary)Activator.CreateInstance(type)!;
        while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
        {
            // A key that can't be parsed gives up the whole map, as the exception leaves this
            // method; a bad value costs only its own entry.
            object key = values.Read(type.GenericTypeArguments[0], reader.GetString()!)!;
            if (map.Contains(key)) Add(reader, $"the key {key} appears twice: remove one");
            reader.Read();
            map[key] = Entry(ref reader, type.GenericTypeArguments[1]);
        }
        return map;
    }

    /// <summary>Reads one entry. A bad entry is reported and skipped, so that the others are still checked.</summary>
    object? Entry(ref Utf8JsonReader reader, Type type)
    {
        var at = reader;
        try
        {
            // A null is thrown into the catch below, to be reported like any other bad entry.
            return Value(ref reader, type, null) ?? throw new FormatException("an entry can't be null: fill it in or remove it");
        }
        catch (Exception e) when (e is FormatException or ArgumentException or StoredException)
        {
            Add(at, e.Message);
            reader = at;
            reader.Skip();
            // Holds the place of the bad entry: in a list of integers, 1, a bad one and 3 become
            // 1, 0, 3.
            return type.IsValueType ? RuntimeHelpers.GetUninitializedObject(type) : null;
        }
    }

    /// <summary>Looks ahead for "$type", which comes first.</summary>
    static StoredType KindOf(Utf8JsonReader reader, Type declared)
    {
        // The reader was passed by value, so looking ahead doesn't move the caller's.
        reader.Read();
        if (reader.TokenType != JsonTokenType.PropertyName || !reader.ValueTextEquals(Kind)) return StoredType.Of(declared);
        reader.Read();
        string name = reader.TokenType == JsonTokenType.String
            ? reader.GetString()!
            : throw new FormatException($"{Kind} takes the name of a class, in quotes");
        // An unknown name and an unrelated class give the same message; the declared class itself
        // is accepted.
        return StoredType.Find(name) is { } kind && declared.IsAssignableFrom(kind.Type)
            ? kind
            : throw new FormatException($"\"{name}\" doesn't derive from {declared.Name}");
    }

    static string NoMember(StoredType type, string name)
    {
        string[] names = [.. type.Members.ToArray().Select(member => member.Name)];
        string hint = Spelling.Suggest(name, names);
        // Without a suggestion, up to 20 names are listed; with 21, the message ends after the
        // name.
        return $"{type.Name} has no \"{name}\""
            + (hint.Length > 0 ? "." + hint : names.Length <= 20 ? $": it has {string.Join(", ", names)}" : "");
    }

    void Add(in Utf8JsonReader reader, string message) => _mistakes.Add(new(LineAt(reader), message));

    int LineAt(in Utf8JsonReader reader)
    {
        long at = Math.Min(reader.TokenStartIndex, _json.Length);
        if (at < _counted) (_counted, _line) = (0, 1);
        _line += _json.AsSpan((int)_counted, (int)(at - _counted)).Count((byte)'\n');
        _counted = at;
        return _line;
    }
}
