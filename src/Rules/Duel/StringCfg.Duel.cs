using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string DuelMain = "";
    [Stored] public string DuelTutorial = "";
    [Stored] public string DuelSport = "";
    [Stored] public string DuelRank = "";
    [Stored] public string DuelGallery = "图 鉴";
    [Stored] public string DuelSkinPool = "卡 池";
    [Stored] public string DuelStore = "商 店";
    [Stored] public string DuelFriendlyMatch = "友 谊 赛";
    [Stored] public string FrdlyMatchNoFrdsHint = "";
    [Stored] public string FrdStateBusy = "";
    [Stored] public string FrdStateIdle = "";
    [Stored] public string FrdStateOffline = "";
    [Stored] public string InsertVanguardFull = "";
    [Stored] public string InsertGuardFull = "";
    [Stored, Slots(1)] public string InsertApFull = "";
    [Stored] public string DeckNotEnough = "";
    [Stored] public string ViewCardTitle = "";
    [Stored] public string GainCardTitle = "";
    [Stored] public string RepeatMarkHint = "";
    [Stored] public string RankNotInTime = "";
    [Stored] public string EnsureSelectCard = "";
    [Stored] public string WaitSelectCard = "";
    [Stored, Slots(1)] public string EnemyCardNum = "";
    [Stored] public string CardExitTitle = "";
    [Stored] public string CardSurrenderDes = "";
    [Stored] public string CardTieDes = "";
    [Stored] public string NeedMoreCurrency = "行动点不足";
    [Stored, Slots(4)] public string DeckSummary = "";
    [Stored, Slots(1)] public string DuelPowerCost = "";
    [Stored, Slots(1)] public string GoodsStock = "";
    [Stored] public string BattleNotStarted = "";
    [Stored, Slots(1)] public string MatchingTime = "";
}
