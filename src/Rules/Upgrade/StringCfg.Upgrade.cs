/*
 * Adds the system upgrade texts to StringCfg; {0} is the level reached in each.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string SysUpgradeDesc = "系统升级到Lv{0}所需要的原始数据:";
    [Stored] public string SysUpgradePhoneExtension = "系统升级到Lv{0}电话app的扩展功能:";
    [Stored] public string SysUpgradeAppStoreExtension = "系统升级到Lv{0}应用商店app的扩展功能:";
}
