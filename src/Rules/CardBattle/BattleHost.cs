namespace Script.UI.CardBattle.Servers;

/// <summary>What a battle needs of the program around it.</summary>
public sealed record BattleHost(BattleTables Tables, IBattleClock Clock)
{
    /// <summary>Null disables logging, so that no text is formatted.</summary>
    public IBattleLog? Log { get; init; }
}

public interface IBattleLog
{
    void Info(string text);

    void Error(string text);
}
