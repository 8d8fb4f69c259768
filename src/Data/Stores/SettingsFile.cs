using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Kelvarin.Data;

/// <summary>A JSON file of settings that people may edit by hand. One with a mistake is repaired as a <see cref="BackedUpFile"/>.</summary>
public sealed class SettingsFile<T>(string file, JsonTypeInfo<T> type) where T : class
{
    readonly BackedUpFile _backedUp = new(file);

    public bool Exists => File.Exists(file);

    /// <param name="create">Makes the settings if there is no file yet.</param>
    public T Load(Func<T> create) => _backedUp.Open(() => Exists ? Read(file) : create());

    public void Save(T settings) => DataFolder.Write(file, JsonSerializer.SerializeToUtf8Bytes(settings, type));

    public void BackUp() => _backedUp.BackUp(copy => Read(copy));

    T Read(string path)
    {
        try
        {
            // Some editors begin a text with a byte order mark, which is skipped only in a stream.
            using var content = File.OpenRead(path);
            return JsonSerializer.Deserialize(content, type) ?? throw new JsonException();
        }
        catch (JsonException e)
        {
            // The parser's message may quote the secrets that follow the mistake.
            int line = (int)(e.LineNumber ?? 0) + 1;
            throw new StoreException($"{path} has a mistake in line {line}", problem: StoreError.Damaged) { Line = line };
        }
    }
}
