using System.Text.Json;
using System.Text.Json.Serialization;
using Kelvarin.Rules;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Battles;

/// <summary>The card duel's tables, as they were written down, for programs that play battles without the game.</summary>
public static class Tables
{
    static readonly JsonSerializerOptions Options = new() { IncludeFields = true, Converters = { new JsonStringEnumConverter() } };

    public static BattleTables Battle { get; } =
        new(Load<CardCfgs>(), Load<CardSkinCfgs>(), Load<CardSkillCfgs>(), Load<CardBuffCfgs>(), Load<CardAIInitCfgs>());

    /// <summary>The table that is called like its class.</summary>
    public static T Load<T>()
    {
        using var file = typeof(Tables).Assembly.GetManifestResourceStream(typeof(T).Name)
            ?? throw new FileNotFoundException($"content/tables/{typeof(T).Name}.json is missing");
        return JsonSerializer.Deserialize<T>(file, Options)!;
    }
}
