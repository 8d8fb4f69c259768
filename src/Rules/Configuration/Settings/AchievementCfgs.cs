/*
 * Stores achievement texts by type, so their order carries no meaning.
 */
using Kelvarin.Data;
using NetMsg.Setting;

namespace Kelvarin.Rules;

public sealed partial class AchievementCfgs
{
    [Stored] public Dictionary<AchievementType, string> AchievementDesc = [];
}
