using Kelvarin.Data;
using Kelvarin.Rules;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Battles;

/// <summary>The game's tables, as they were written down, for programs that need them without the game.</summary>
public static class Tables
{
    public static BattleTables Battle { get; } =
        new(Load<CardCfgs>(), Load<CardSkinCfgs>(), Load<CardSkillCfgs>(), Load<CardBuffCfgs>(), Load<CardAIInitCfgs>());

<<<<<<< HEAD
    /// <summary>Every table but the sprite sequences, which have names of their own.</summary>
    public static ITables All { get; } = new Everything();

    /// <summary>The table that is called like its class.</summary>
    public static T Load<T>() where T : class, new() => (T)Load(new T());

    static object Load(object table)
    {
        var assembly = typeof(Tables).Assembly;
        string name = table.GetType().Name;
        string[] files = [.. assembly.GetManifestResourceNames().Where(file => file == name || file.StartsWith(name + ".", StringComparison.Ordinal))];
        if (files.Length == 0) throw new FileNotFoundException($"content/tables/{name}.json is missing");
        var reader = new TableReader(new StoredText());
        foreach (string file in files)
        {
            using var stream = assembly.GetManifestResourceStream(file)!;
            byte[] json = new byte[stream.Length];
            stream.ReadExactly(json);
            reader.Read(table, json);
            if (reader.Mistakes is [var mistake, ..]) throw new InvalidDataException($"content/tables/{file}.json:{mistake.Line}: {mistake.Message}");
        }
        return table;
    }

=======
    /// <summary>The table that is called like its class, from all of its files: "Name.json" and "Name.Part.json".</summary>
    public static T Load<T>() => (T)Load(typeof(T));

    public static object Load(Type type)
    {
        object table = StoredType.Of(type).Create();
        var reader = new TableReader(new StoredText());
        string[] files = [.. typeof(Tables).Assembly.GetManifestResourceNames().Where(name => name == type.Name || name.StartsWith(type.Name + ".", StringComparison.Ordinal))];
        if (files.Length == 0) throw new FileNotFoundException($"content/tables/{type.Name}.json is missing");
        foreach (string name in files)
        {
            using var file = typeof(Tables).Assembly.GetManifestResourceStream(name)!;
            byte[] json = new byte[file.Length];
            file.ReadExactly(json);
            reader.Read(table, json);
            if (reader.Mistakes is [var (line, message), ..]) throw new InvalidDataException($"content/tables/{name}.json:{line}: {message}");
        }
        return table;
    }

    /// <summary>Every table but the sprite sequences, which have names of their own.</summary>
    public static ITables All { get; } = new Everything();

>>>>>>> ddf90ad (Write animators, dialogues, fonts and materials in text; check texts, taps, clips, loops and tables)
    sealed class Everything : ITables
    {
        readonly Dictionary<Type, object> _tables = typeof(Tables).Assembly.GetManifestResourceNames().Where(file => !file.Contains('/'))
            .Select(file => file.Split('.')[0]).Distinct().Select(name => Load(StoredType.Find(name)!.Create())).ToDictionary(table => table.GetType());

        public T Get<T>() where T : class => (T)_tables[typeof(T)];

        IEnumerable<object> ITables.All => _tables.Values;
    }
}
