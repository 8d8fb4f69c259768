/*
 * Defines the kinds of diary rewards and the diary's own texts, which DiaryCfgs holds in its
 * Strings field. The separate namespace lets this StringCfg exist beside the shared one, and
 * StoredName gives it a distinct name.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules.Diary;

/// <summary>
/// DiaryReward holds one of these in its Type field.
/// </summary>
public enum RewardType { NpcGift, App, Fruit, Diamond, EquipMaterial }

/// <summary>Texts of the diary.</summary>
[StoredName("DiaryStringCfg")]
public sealed partial class StringCfg
{
    [Stored] public string DuelDiary = "";
    [Stored] public string NeedTear = "";
    [Stored] public string NoMoreDiary = "";
    [Stored] public string IsTheLastChapter = "";
    [Stored] public string LevelLimit = "";
    [Stored] public string GoldLimit = "";
    [Stored] public string DiaryNull = "";
    [Stored] public string ReadDiary = "";
    [Stored] public string ReadedDiary = "";
    [Stored, Slots(1)] public string LevelFormat = "";
    [Stored] public string RewardTitle = "";
    [Stored] public string RereadTitle = "";
}
