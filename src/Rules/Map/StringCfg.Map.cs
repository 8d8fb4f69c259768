using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string MapTitleMain = "地    图";
    [Stored] public string MapTitleSelectCenter = "选择主战";
    [Stored] public string MapTitleSelectLeft = "选择支援1";
    [Stored] public string MapTitleSelectRight = "选择支援2";
}
