using Kelvarin.Data;
using NetMsg.Setting;

namespace Kelvarin.Rules;

public sealed partial class AchievementCfgs
{
    [Stored, Slots(2)] public Dictionary<AchievementType, string> AchievementDesc = [];
}
