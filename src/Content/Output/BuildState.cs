using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kelvarin.Content;

/// <summary>The results of the last build and their sources, stored in a file beside the output.</summary>
sealed class BuildState
{
    public const string FileName = "state.json";

    /// <summary>For each asset's key a fingerprint of everything that it is made from.</summary>
    public Dictionary<string, string> Assets { get; set; } = [];

    /// <summary>
    /// For assets with <see cref="Asset.CacheKeySources"/>: a fingerprint of those files, then their names, with "|" between all.
    /// </summary>
    public Dictionary<string, string> Origins { get; set; } = [];

    /// <summary>A fingerprint of the files that ship as they are.</summary>
    public string Plain { get; set; } = "";

    /// <summary>Unix seconds of the last change.</summary>
    public long Version { get; set; }

    /// <summary>Returns an empty state when the file is unreadable, which rebuilds everything.</summary>
    public static BuildState Load(string file)
    {
        try
        {
            if (!File.Exists(file)) return new();
            return JsonSerializer.Deserialize(File.ReadAllBytes(file), BuildStateJson.Default.BuildState) ?? new();
        }
        catch (JsonException)
        {
            return new();
        }
    }

    public void Save(string file)
    {
        File.WriteAllBytes(file + ".new", JsonSerializer.SerializeToUtf8Bytes(this, BuildStateJson.Default.BuildState));
        File.Move(file + ".new", file, overwrite: true);
    }
}

/// <summary>Generated, because reflection would cost each build some 40 ms.</summary>
[JsonSerializable(typeof(BuildState))]
sealed partial class BuildStateJson : JsonSerializerContext;
