using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string PrisonHintTitle = "提示";
    [Stored] public string PrisonDecodeTitle = "加密文件";
    [Stored] public string ExchangeFmt = "获得{0}×{1}";
}
