using System.Globalization;
using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Kelvarin.Data;
using Kelvarin.Rules;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Battles;

/// <summary>The game's tables, as they were written down, for programs that need them without the game.</summary>
public static class Tables
{
    static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        Converters =
        {
            new JsonStringEnumConverter(), new TextConverter<Color>(text => Color.Parse(text)), new TextConverter<AssociateSceneObject>(text => new(text)),
            new TextConverter<Vector2>(text => Numbers(text) is [var x, var y] ? new(x, y) : throw Wrong(text)),
            new TextConverter<Vector3>(text => Numbers(text) is [var x, var y, var z] ? new(x, y, z) : throw Wrong(text)),
            new TextConverter<Vector2i>(text => Numbers(text) is [var x, var y] ? new((int)x, (int)y) : throw Wrong(text)),
        },
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { NameKinds } },
    };

    public static BattleTables Battle { get; } =
        new(Load<CardCfgs>(), Load<CardSkinCfgs>(), Load<CardSkillCfgs>(), Load<CardBuffCfgs>(), Load<CardAIInitCfgs>());

    /// <summary>The table that is called like its class, from all of its files: "Name.json" and "Name.Part.json".</summary>
    public static T Load<T>() => (T)Load(typeof(T));

    public static object Load(Type type)
    {
        var assembly = typeof(Tables).Assembly;
        var whole = new JsonObject();
        foreach (string name in assembly.GetManifestResourceNames().Where(name => name == type.Name || name.StartsWith(type.Name + ".", StringComparison.Ordinal)))
        {
            using var file = assembly.GetManifestResourceStream(name)!;
            foreach (var (member, value) in JsonNode.Parse(file)!.AsObject()) whole.Add(member, value?.DeepClone());
        }
        if (whole.Count == 0) throw new FileNotFoundException($"content/tables/{type.Name}.json is missing");
        return whole.Deserialize(type, Options)!;
    }

    /// <summary>Every table but the sprite sequences, which have names of their own.</summary>
    public static ITables All { get; } = new Everything();

    /// <summary>A row may be of a kind that derives from the declared one: "$type" says which.</summary>
    static void NameKinds(JsonTypeInfo info)
    {
        if (info.Kind != JsonTypeInfoKind.Object || info.Type.IsSealed || info.Type.Assembly != typeof(CardCfg).Assembly) return;
        var kinds = info.Type.Assembly.GetTypes().Where(type => !type.IsAbstract && type != info.Type && type.IsAssignableTo(info.Type)).ToArray();
        if (kinds.Length == 0) return;
        info.PolymorphismOptions = new();
        foreach (var kind in kinds) info.PolymorphismOptions.DerivedTypes.Add(new(kind, kind.Name));
    }

    static float[] Numbers(string text) => [.. text.Split(' ').Select(number => float.Parse(number, CultureInfo.InvariantCulture))];

    static FormatException Wrong(string text) => new($"\"{text}\" has another number of parts");

    sealed class Everything : ITables
    {
        readonly Dictionary<Type, object> _tables = typeof(Tables).Assembly.GetManifestResourceNames().Where(name => !name.Contains('/'))
            .Select(name => typeof(CardCfg).Assembly.GetType($"{typeof(CardCfg).Namespace}.{name.Split('.')[0]}", true)!).Distinct().ToDictionary(type => type, Load);

        public T Get<T>() where T : class => (T)_tables[typeof(T)];

        IEnumerable<object> ITables.All => _tables.Values;
    }

    sealed class TextConverter<T>(Func<string, T> read) : JsonConverter<T>
    {
        public override T Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => read(reader.GetString()!);

        public override T ReadAsPropertyName(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => read(reader.GetString()!);

        public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) => throw new NotSupportedException();
    }
}
