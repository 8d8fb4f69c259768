using NetMsg.Card;

namespace Kelvarin.Server;

sealed partial class PlayerSkinDraws
{
    [Stored] public int Draws;

    /// <summary>An index into <see cref="DuelCfg.SkinPools"/>.</summary>
    [Stored] public int Pool;

    /// <summary>The latest skin, unless the player has looked at it; 0 for none.</summary>
    [Stored] public int NewSkin;
}

/// <summary>Card skins: wearing them, and the daily draws.</summary>
sealed class SkinModule : Module
{
    public override void OnFirstLogin(Player player) => OnNewDay(player);

    /// <summary>Daily draws don't add up, but those from rewards are kept.</summary>
    public override void OnNewDay(Player player)
    {
        var draws = player.Get<PlayerSkinDraws>();
        draws.Draws = Math.Max(draws.Draws, Table<DuelCfg>().DailyDraws);
    }

    public GetSkinInfoP GetSkins(Player player, GetSkinInfoQ _)
    {
        var draws = player.Get<PlayerSkinDraws>();
        return new(draws.Pool + 1, draws.Draws, draws.NewSkin, [.. player.Get<PlayerCards>().Skins]);
    }

    public void Wear(Player player, SwapSkinQ request)
    {
        var owned = player.Get<PlayerCards>();
        bool fits = Table<CardCfgs>()[request.CardId]?.Skins.Contains(request.SkinId) == true;
        if (fits && owned.Cards.ContainsKey(request.CardId) && owned.Skins.Contains(request.SkinId))
            owned.Cards[request.CardId] = request.SkinId;
    }

    /// <summary>Adds a skin and marks it as new, unless it is owned already.</summary>
    public static void Add(Player player, int skinId)
    {
        if (player.Get<PlayerCards>().AddSkin(skinId)) player.Get<PlayerSkinDraws>().NewSkin = skinId;
    }

    public void ClearNewMark(Player player, ClickNewQ _) => player.Get<PlayerSkinDraws>().NewSkin = 0;

    public void SelectPool(Player player, ChangeSystemLevelQ request)
    {
        int index = request.SystemLevel - 1;
        if (Table<DuelCfg>().SkinPools.ElementAtOrDefault(index)?.LvlLimit <= CardModule.AppLevel(player))
            player.Get<PlayerSkinDraws>().Pool = index;
    }

    /// <summary>A draw never gives a skin twice, and first those of owned cards. A miss gives food.</summary>
    public PickSkinP Draw(Player player, PickSkinQ _)
    {
        var (cfg, draws, owned) = (Table<DuelCfg>(), player.Get<PlayerSkinDraws>(), player.Get<PlayerCards>());
        var pool = cfg.SkinPools[draws.Pool];
        if (draws.Draws <= 0) return new(PickSkinResult.NoTimes, 0);
        if (CardModule.AppLevel(player) < pool.LvlLimit) return new(PickSkinResult.LevelLimit, 0);

        draws.Draws--;
        int[] missing = [.. pool.Skins.Except(owned.Skins)];
        if (missing.Length == 0 || World.Random.Next(100) >= pool.SkinPercent)
        {
            World.Grant(player, new(RewardType.Food, [cfg.DrawFoodId], cfg.DrawFoodNum));
            return new(PickSkinResult.Miss, 0);
        }
        int[] wearable = [.. missing.Where(skin => owned.Cards.ContainsKey(Table<CardSkinCfgs>()[skin].CardId))];
        int[] choices = wearable.Length > 0 ? wearable : missing;
        int drawn = choices[World.Random.Next(choices.Length)];
        Add(player, drawn);
        return new(PickSkinResult.Success, drawn);
    }

    public override bool Grant(Player player, CompoundReward reward)
    {
        switch (reward.Type)
        {
            case RewardType.Skin:
                if (reward.Args is [var skin, ..] && Table<CardSkinCfgs>().Contains(skin)) Add(player, skin);
                return true;
            case RewardType.PickSkin:
                var draws = player.Get<PlayerSkinDraws>();
                draws.Draws = Balance.Add(draws.Draws, reward.Amount);
                return true;
            default: return false;
        }
    }

    [Command("sets the number of skin draws")]
    public void Draws(Player player, int count)
    {
        player.Get<PlayerSkinDraws>().Draws = Math.Max(0, count);
        player.Push(GetSkins(player, new()));
    }
}
