/*
 * Adds the duel texts to StringCfg, a partial class whose egg texts are declared in another part,
 * so a field name must be unique across both. The fields start empty and hold no logic. Those
 * marked Slots are patterns to be filled with values, and the others are shown as they are.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string DuelMain = "";
    [Stored] public string DuelTutorial = "";
    [Stored] public string DuelSport = "";
    [Stored] public string DuelRank = "";
    [Stored] public string DuelGallery = "";
    [Stored] public string DuelSkinPool = "";
    [Stored] public string DuelStore = "";
    [Stored] public string DuelFriendlyMatch = "";
    [Stored] public string FrdlyMatchNoFrdsHint = "";
    [Stored] public string FrdStateBusy = "";
    [Stored] public string FrdStateIdle = "";
    [Stored] public string FrdStateOffline = "";
    [Stored] public string InsertVanguardFull = "";
    [Stored] public string InsertGuardFull = "";
    /// <summary>
    /// One value goes in, so the pattern may use only {0}; string.Format throws a FormatException
    /// on an index that has no argument.
    /// </summary>
    [Stored, Slots(1)] public string InsertApFull = "";
    [Stored] public string DeckNotEnough = "";
    [Stored] public string DeckNotSaved = "";
    [Stored] public string ViewCardTitle = "";
    [Stored] public string GainCardTitle = "";
    [Stored] public string RepeatMarkHint = "";
    [Stored] public string RankNotInTime = "";
    [Stored] public string RankDeckInvalid = "";
    [Stored] public string RankInvalid = "";
    [Stored] public string EnsureSelectCard = "";
    [Stored] public string WaitSelectCard = "";
    [Stored, Slots(1)] public string EnemyCardNum = "";
    [Stored] public string CardExitTitle = "";
    [Stored] public string CardSurrenderDes = "";
    [Stored] public string CardTieDes = "";
    [Stored] public string NeedMoreCurrency = "";
    /// <summary>
    /// Four values go in, which makes {0} to {3} the usable indexes. Their order is a contract with
    /// the caller, so a translation may move the placeholders but not renumber them.
    /// </summary>
    [Stored, Slots(4)] public string DeckSummary = "";
    [Stored, Slots(1)] public string DuelPowerCost = "";
    [Stored, Slots(1)] public string GoodsStock = "";
    [Stored] public string BattleNotStarted = "";
    [Stored, Slots(1)] public string MatchingTime = "";
}
