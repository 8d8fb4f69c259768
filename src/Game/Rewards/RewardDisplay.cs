using NetMsg.Player;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>How a reward is shown to the player, wherever it comes from: a mail, a gift code, an achievement.</summary>
/// <param name="Icon">The name of a sprite.</param>
public readonly record struct RewardDisplay(string Name, string Icon, int Amount)
{
    public static RewardDisplay Of(CompoundReward reward) => Of(reward.Type, reward.Amount, reward.Args.FirstOrDefault());

    public static RewardDisplay Of(CompoundRewardWrapper reward) => Of(reward.Type, reward.Amount, reward.Args?.FirstOrDefault() ?? 0);

    /// <summary>An item that its table doesn't have gets the name and icon of its type, an unknown type those of a bundle.</summary>
    /// <param name="id">The item's row, for types that have a table.</param>
    public static RewardDisplay Of(RewardType type, int amount, int id = 0)
    {
        var settings = Table<SetCfg>();
        var generic = settings.MailRwdDescs.GetValueOrDefault(type, settings.MultiRwd);
        var (name, icon) = type switch
        {
            RewardType.Head when Table<HeadCfgs>().Table.ElementAtOrDefault(id) is { Id: > 0 } head => (generic.Name, head.HeadIcon),
            RewardType.Food when Table<FoodCfgs>()[id] is { } food => (food.Name, food.RewardIcon),
            RewardType.Gift when Table<GiftItemCfg>()[id] is { } gift => (gift.Name, gift.Icon),
            RewardType.Egg when Table<EggCfgs>()[id] is { } egg => (egg.Name, egg.Icon),
            RewardType.MailableCard or RewardType.Skin when Table<CardSkinCfgs>()._skinCfgs.TryGetValue(id, out var skin) =>
                (skin.Name, skin.BoardIcon),
            RewardType.Equip when Table<EquipCfgs>()._table.ElementAtOrDefault(id - 1) is { } equip => (equip.Name, equip.Icon),
            RewardType.GiftPackage when Table<PayCfg>()[id] is PayGiftCommodityCfg pack => (pack.Name, pack.Icon),
            _ => (generic.Name, generic.Icon),
        };
        return new(name, icon, amount);
    }

    /// <summary>The amount as it stands beside the icon: "×20".</summary>
    public string AmountText => $"{Table<StringCfg>().MulSign}{Amount}";

    static T Table<T>() where T : class => Helper.getCfg<T>(null);
}
