using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Texts and limits of play time for minors.</summary>
public sealed partial class AntiAddictionCfg
{
    [Stored] public string RegisterLowerDesc = "";
    [Stored] public string ErrorNameId = "";
    [Stored] public List<int> AgeCriterions = [];
    [Stored] public string[] RechargeHint = [];

    /// <summary>From and to.</summary>
    [Stored] public string[] GamableTime = [];
    [Stored] public int WorkDayTimeLimit;
    [Stored] public string TotalFullInLogin = "";
    [Stored] public string WorkDayFullInLogin = "";
    [Stored] public string HoliDayFullInLogin = "";
    [Stored] public string OutTimeSegInLogin = "";
    [Stored] public string TotalFullInGame = "";
    [Stored] public string WorkDayFullInGame = "";
    [Stored] public string HoliDayFullInGame = "";
    [Stored] public string OutTimeSegInGame = "";
    [Stored] public List<int> OnLineNoticeTimes = [];
    [Stored] public string OnLineNoticeFmt = "";
}
