namespace Script.UI.CardBattle.Servers;

/// <summary>What a battle needs of the program around it.</summary>
public sealed record BattleHost(BattleTables Tables, IBattleClock Clock)
{
    /// <summary>Null when nobody reads it; then no text is made.</summary>
    public IBattleLog? Log { get; init; }
}

public interface IBattleLog
{
    void Info(string text);

    void Error(string text);
}
