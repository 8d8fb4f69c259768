using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string Evolve = "进化";
    [Stored] public string BreedFood = "喂食";
    [Stored] public string FoodProvisioning = "投喂";
    [Stored] public string FoodPageName = "选择食物";
    [Stored] public string EquipPageName = "装备";
    [Stored] public string BreedAddAttack = "战斗力+{0}";
    [Stored] public string BreedAddHp = "生命上限+{0}";
    [Stored] public string BreedProperty = "{0}属性抗性+{1}";
    [Stored] public string EquipMaterials = "<color=#ADFF6BFF>{0}</color>（当前<color=#ADFF6BFF>{1}</color>）";

    /// <summary>Replaces <see cref="EquipMaterials"/> when the player has less material than needed.</summary>
    [Stored, Slots(2)] public string EquipMaterialsShort = "";
    [Stored] public string Upgrade = "升级";
    [Stored] public string Fuse = "融合";
    [Stored] public string NeedMoreExp = "当前经验值不足以升级！";
    [Stored] public string NeedMoreLv = "当前等级不足以进化！";
    [Stored, Slots(1)] public string EvoloveNeedEquipment = "NeedEquipment";
    [Stored] public string FuseMapFighter = "FuseFailedMapFighter";
    [Stored] public string FuseNotReady = "";
    [Stored] public string FriendShipInactive = "";
    [Stored] public string FriendShipNotEnough = "";
    [Stored] public string AlreadyBreak = "";
    [Stored] public string BreakAnimPanelTitle = "";
    [Stored] public string BreakAnimPanelDesc = "";
    [Stored] public string PlzChooseFood = "请选择食物！";
    [Stored] public string NeedMoreFood = "食物数量不足！";
    [Stored] public string EquipLv = "Lv.{0}";
    [Stored] public string NeedMoreMaterial = "升级装备材料不足";
    [Stored] public string EggCount = "{0} / {1}";
    [Stored] public string CanNotUnInstallFighter = "";
    [Stored] public string DragonIsGone = "";
    [Stored] public string NoEquipmentTips = "";
    [Stored] public string Uninstall = "";
    [Stored] public string Reuse = "";
    [Stored] public string EquipUpgradeSucc = "";
    [Stored] public string EquipUpgradeMaxLvl = "";
    [Stored] public string Equip = "装备";
    [Stored] public string Unwield = "卸下";
    [Stored] public string MergeDesc = "";
    [Stored] public string MergeCaution = "";
}
