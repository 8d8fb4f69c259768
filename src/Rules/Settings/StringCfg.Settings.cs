using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string SetMain = "设    置";
    [Stored] public string SetMailTitle = "系统邮件";
    [Stored] public string SetThemeTitle = "";
    [Stored] public string UnlockByInit = "初始默认解锁";
    [Stored] public string AlreadyOwnHead = "";
    [Stored] public string GiftCodeHasUsed = "";
    [Stored] public string GiftCodeAccountUsed = "";
    [Stored] public string GiftCodeInvalid = "";
    [Stored] public string BatchDeleteBoxTitle = "";
    [Stored] public string BatchDeleteBoxDesc = "";
}
