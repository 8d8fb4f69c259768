using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Set-ups of battles between players: row 1 for normal and friend matches, row 2 for ranked ones.</summary>
public sealed partial class CardBattleInitCfgs : ScriptIdCfg<BattleInitData>
{
    public BattleInitData? this[MatchType type] => this[type.ToIndex() + 1];
}

/// <summary>Set-ups of battles against the computer.</summary>
public sealed partial class CardAIInitCfgs : ScriptIdCfg<BattleInitData>
{
    /// <summary>Seconds that the computer thinks before each step, from X to below Y, by round number.</summary>
    [Stored] public List<Vector2i> ThinkingTimes = [];
    [Stored] public Vector2i EmojiTime;
}

public sealed partial class CardTutorialInitCfgs : ScriptIdCfg<BattleInitData>;
