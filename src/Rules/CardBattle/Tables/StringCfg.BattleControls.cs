/*
 * Adds the battle's texts to StringCfg, the table in which TextChecks reports every empty text, so
 * the empty defaults here must be replaced by stored ones. Slots tells how many values the game
 * puts into a text. FormatChecks compares the placeholders with that number, so a change to one
 * needs a change to the other.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

// What the battle's controls and end panels tell the player.
public sealed partial class StringCfg
{
    [Stored] public string BattleCannotPlace = "";
    [Stored, Slots(1)] public string BattleUpkeep = "";
    [Stored, Slots(1)] public string BattleSwapsLeft = "";
    [Stored] public string BattleNoSwapsLeft = "";
    [Stored] public string BattleViewerFirst = "";
    [Stored] public string BattleEnemyFirst = "";
    [Stored] public string BattleNoAttackRound = "";
    [Stored, Slots(1)] public string BattleLastRound = "";
    [Stored] public string BattleCrystalHit = "";
    [Stored] public string BattleCrystalResonance = "";
    [Stored] public string BattleEntrySkillHint = "";
    [Stored] public string BattleTurnSkillHint = "";
    [Stored] public string BattleGiveUpSkill = "";
    [Stored] public string BattleChooseCard = "";
    [Stored] public string BattleChooseField = "";
    [Stored] public string BattleChooseRow = "";
    [Stored] public string BattleChooseColumn = "";
    /// <summary>
    /// Needs {0}, {1} and {2}: "{0} {1}/{2}" passes, while "{0}/{1}" is reported for lacking {2}.
    /// </summary>
    [Stored, Slots(3)] public string BattleChooseStep = "";
    [Stored] public string BattleNoTarget = "";
    [Stored] public string BattleSelf = "";
    [Stored] public string BattleEnemy = "";
    [Stored, Slots(2)] public string BattleEndByCrystals = "";
    [Stored, Slots(1)] public string BattleEndByCards = "";
    [Stored, Slots(1)] public string BattleEndBySurrender = "";
    [Stored, Slots(1)] public string BattleEndByLeaving = "";
    [Stored] public string BattleEndBySkipping = "";
    [Stored] public string BattleEndByRounds = "";
    [Stored, Slots(2)] public string BattleRankScore = "";
}
