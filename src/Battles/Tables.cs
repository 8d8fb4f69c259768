/*
 * Builds the game's tables from JSON files embedded in this assembly. Load finds the resources by
 * the name of the table's class and reads them into one object, and a missing or faulty file stops
 * it with an exception. Battle and All are filled once, together, when the class is first
 * initialised. The generic Load reads the files again at each call and returns a new object, so
 * callers that need a table often should keep it.
 */
using Kelvarin.Data;
using Kelvarin.Rules;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Battles;

/// <summary>The game's tables, as they were written down, for programs that need them without the game.</summary>
public static class Tables
{
    /// <summary>
    /// Battle and All share one static initialisation, so a faulty table read for either makes both
    /// unavailable.
    /// </summary>
    public static BattleTables Battle { get; } =
        new(Load<CardCfgs>(), Load<CardSkinCfgs>(), Load<CardSkillCfgs>(), Load<CardBuffCfgs>(), Load<CardAIInitCfgs>());

    /// <summary>Every table but the sprite sequences, which have names of their own.</summary>
    public static ITables All { get; } = new AllTables();

    /// <summary>The table that is called like its class.</summary>
    public static T Load<T>() where T : class, new() => (T)Load(new T());

    static object Load(object table)
    {
        var assembly = typeof(Tables).Assembly;
        string name = table.GetType().Name;
        // A table may be split over several files, which all go into the same object. The dot
        // keeps a name from matching a longer one that merely starts with it: "CardCfgs.json" fits
        // CardCfgs, "CardCfgsOld.json" would not.
        string[] files =
        [
            .. assembly.GetManifestResourceNames().Where(file => file == name || file.StartsWith(name + ".", StringComparison.Ordinal)),
        ];
        if (files.Length == 0) throw new FileNotFoundException($"content/tables/{name}.json is missing");
        var reader = new TableReader(new StoredText());
        foreach (string file in files)
        {
            using var stream = assembly.GetManifestResourceStream(file)!;
            byte[] json = new byte[stream.Length];
            stream.ReadExactly(json);
            reader.Read(table, json);
            // Checked after each file, so that the message names the file at fault. Only the first
            // mistake is reported.
            if (reader.Errors is [var mistake, ..])
                throw new InvalidDataException($"content/tables/{file}.json:{mistake.Line}: {mistake.Message}");
        }
        return table;
    }

    sealed class AllTables : ITables
    {
        /// <summary>
        /// Names with a slash are left out. The rest are cut at the first dot and made distinct, so
        /// a split table is loaded once, and its class is then found by that name.
        /// </summary>
        readonly Dictionary<Type, object> _tables = typeof(Tables).Assembly.GetManifestResourceNames().Where(file => !file.Contains('/'))
            .Select(file => file.Split('.')[0])
            .Distinct()
            .Select(name => Load(StoredType.Find(name)!.Create()))
            .ToDictionary(table => table.GetType());

        /// <summary>
        /// Throws if no table of exactly this type was loaded.
        /// </summary>
        public T Get<T>() where T : class => (T)_tables[typeof(T)];

        IEnumerable<object> ITables.All => _tables.Values;
    }
}
