/*
 * Holds shared texts as stored fields, some of them with a default in the code. A different class
 * of the same name lives in the namespace Kelvarin.Rules.Diary, so code in Kelvarin.Rules reaches
 * that one as Diary.StringCfg.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>The texts that several screens share. A text that content leaves out keeps the one written here.</summary>
public sealed partial class StringCfg
{
    [Stored] public string Null = "无";
    [Stored] public string AddSign = "+";
    [Stored] public string SubSign = "-";
    [Stored] public string MulSign = "×";
    [Stored] public string Hour = "";
    [Stored] public string Minute = "";
    [Stored] public string Second = "";
    [Stored] public string Tip = "";
    [Stored, Slots(1)] public string Level = "";
    /// <summary>
    /// A format with one argument: level 7 gives "Lv7".
    /// </summary>
    [Stored] public string LevelNoDot = "Lv{0}";
    [Stored, Slots(2)] public string Fraction = "";
    [Stored] public string Ok = "确定";
    [Stored] public string Cancel = "取消";
    [Stored] public string InputInfoNull = "输入内容不能为空";
    [Stored, Slots(2)] public string TextOutLimit = "";
    [Stored] public string BTNoPower = "你的体力不足";
    [Stored] public string BTMoneyLess = "金币不足";
    [Stored] public string BTDiamondLess = "钻石不足";
    [Stored] public string NoRoomForStamina = "";
    [Stored] public string StoreNoRefreshTimes = "";
    /// <summary>
    /// A format with one argument, the amount: 6 gives "¥6".
    /// </summary>
    [Stored] public string MoneySign = "¥{0}";
}
