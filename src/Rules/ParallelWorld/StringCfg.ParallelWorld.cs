using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string NoBottle = "没有漂流瓶可以打捞";
    [Stored] public string ParaSenderName = "by {0}";
    [Stored] public string ParaWaitFmt = "等待\n{0}{1}";

    /// <summary>The server has refused a step.</summary>
    [Stored] public string ParaOutOfStep = "海面起了一阵风，再试一次吧";
}
