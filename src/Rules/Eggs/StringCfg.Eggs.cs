/*
 * Adds the texts for selling, identifying, analysing, hatching and sacrificing eggs to the partial
 * class StringCfg. Some fields start with a Chinese text and others empty, so an empty one shows
 * nothing until the table gives it a value.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string EggSell = "出售";
    [Stored] public string EggAnalysis = "解析";
    [Stored] public string Identify = "鉴定";
    [Stored] public string EggHatch = "孵化";
    [Stored] public string EggSellMsgBoxDesc = "出售将获得金币";
    [Stored] public string EggIdenMsgBoxDesc = "确认鉴定它吗?";
    [Stored] public string EggAnalMsgBoxDesc = "确定解析它吗?";
    [Stored] public string EggHatchMsgboxDesc = "确认孵化它吗?";
    [Stored] public string EggAnalysisDesc = "";
    [Stored] public string InstallCeiling = "已达到安装上限，请升级app等级";
    [Stored] public string HatchError = "未知次元异常,孵化失败";
    [Stored] public string Hatch = "孵化";
    [Stored] public string Sacrifice = "献祭";
    [Stored] public string SacrEggMsgBoxDesc = "确定要献祭这只龙蛋吗？";
    [Stored] public string SpeedSuccess = "";
    [Stored] public string SppedDisable = "";
    [Stored] public string AdCountDownFmt = "";
    [Stored] public string NoAdSpeedTimes = "";
    /// <summary>
    /// {0} takes the number of times left today: with 3 it reads 今日剩余次数：3次.
    /// </summary>
    [Stored] public string DayLeftTimesFmt = "今日剩余次数：{0}次";
}
