using Kelvarin.Data;

namespace Kelvarin.Rules;

// What the battle's controls and end panels tell the player.
public sealed partial class StringCfg
{
    [Stored] public string BattleCannotPlace = "这个位置现在不能放置卡牌";
    [Stored] public string BattleUpkeep = "场上占用 {0}";
    [Stored] public string BattleSwapsLeft = "点击卡牌可以更换，还能换{0}次";
    [Stored] public string BattleNoSwapsLeft = "更换次数已用完";
    [Stored] public string BattleViewerFirst = "你先出牌";
    [Stored] public string BattleEnemyFirst = "对方先出牌";
    [Stored] public string BattleNoAttackRound = "第一回合不会发动攻击";
    [Stored] public string BattleLastRound = "第{0}回合是最后一个回合";
    [Stored] public string BattleCrystalHit = "-1";
    [Stored] public string BattleCrystalResonance = "共鸣 -1";
    [Stored] public string BattleEntrySkillHint = "入场技能只有这一次机会";
    [Stored] public string BattleTurnSkillHint = "每个己方回合可以使用一次";
    [Stored] public string BattleChooseCard = "选择一张卡牌";
    [Stored] public string BattleChooseField = "选择一个空位";
    [Stored] public string BattleChooseRow = "选择一排";
    [Stored] public string BattleChooseColumn = "选择一列";
    [Stored] public string BattleChooseStep = "{0}（{1}/{2}）";
    [Stored] public string BattleNoTarget = "没有可以选择的目标";
    [Stored] public string BattleSelf = "你";
    [Stored] public string BattleEnemy = "对方";
    [Stored] public string BattleEndByCrystals = "{0}的{1}颗水晶被击碎了";
    [Stored] public string BattleEndByCards = "{0}的卡牌用尽了";
    [Stored] public string BattleEndBySurrender = "{0}认输了";
    [Stored] public string BattleEndByRounds = "回合用尽，决斗结束";
    [Stored] public string BattleRankScore = "积分 {0}（{1:+0;-0;不变}）";
}
