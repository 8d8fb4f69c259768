using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kelvarin.Game;

/// <summary>The JSON file "NAME.model", which names all other files of a character and says how it behaves.</summary>
public sealed partial class CharacterSettings
{
    public const string Extension = ".model";

    /// <summary>The model name under which expressions, motions, physics and pose are found.</summary>
    public string Name { get; set; } = "";

    public string Model { get; set; } = "";
    public List<string> Textures { get; set; } = [];

    /// <summary>Files by name.</summary>
    public Dictionary<string, string> Expressions { get; set; } = [];

    /// <summary>Files by name.</summary>
    public Dictionary<string, string> Motions { get; set; } = [];

    public string? Physics { get; set; }
    public string? Pose { get; set; }
    public Dictionary<string, float> InitialParameters { get; set; } = [];

    /// <summary>By layer name; the others start opaque.</summary>
    public Dictionary<string, float> InitialOpacities { get; set; } = [];

    /// <summary>The motion that always loops.</summary>
    public string? IdleMotion { get; set; }

    /// <summary>What the character does by itself now and then, in turn; the first is its greeting.</summary>
    public List<CharacterReaction> IdleReactions { get; set; } = [];

    /// <summary>Where they overlap, the first one counts.</summary>
    public List<CharacterHitArea> HitAreas { get; set; } = [];

    public static CharacterSettings Parse(string json) =>
        JsonSerializer.Deserialize(json, Json.Default.CharacterSettings) ?? throw new JsonException("the settings are null");

    public byte[] ToJson() => JsonSerializer.SerializeToUtf8Bytes(this, Json.Default.CharacterSettings);

    [JsonSerializable(typeof(CharacterSettings))]
    sealed partial class Json : JsonSerializerContext;
}

/// <summary>An expression and a motion that start together.</summary>
public sealed record CharacterReaction(string? Expression, string? Motion);

/// <summary>A layer's rectangle that answers taps with its reactions, in turn.</summary>
public sealed record CharacterHitArea(string Layer, List<CharacterReaction> Reactions);
