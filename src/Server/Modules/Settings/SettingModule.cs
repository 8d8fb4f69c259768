using System.Collections;
using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>Heads, frames, deeds, themes and gift codes.</summary>
sealed class SettingModule : Module
{
    SetCfg Cfg => Table<SetCfg>();

    /// <summary>The heads that everybody has; a new one comes with the next login.</summary>
    public override void OnLogin(Player player) =>
        player.Get<PlayerSettings>().Heads
            .UnionWith(Cfg.UsableHeads.Where(head => head.GainType == HeadGainType.Init).Select(head => head.HeadId));

    /// <summary>Somebody did something that counts. It may earn a frame.</summary>
    public void CountAchievement(Player player, AchievementType deed)
    {
        var deeds = player.Get<PlayerSettings>().Achievements;
        int times = deeds[deed] = deeds.GetValueOrDefault(deed) + 1;
        player.Push(new NoticeAchievementP(new((int)deed, times)));
        foreach (var frame in Cfg.UsableFrames)
            if (frame.RequireAchiType == deed && frame.RequireAchiTimes == times) player.Push(new NewHeadFrameP(frame.FrameId));
    }

    [Command("the player has done something so many times")]
    public void Achievement(Player player, AchievementType kind, int times)
    {
        for (int i = 0; i < times; i++) CountAchievement(player, kind);
    }

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.Head) return false;
        player.Get<PlayerSettings>().Heads.UnionWith(reward.Args.Take(1));
        return true;
    }

    public GetHeadsInfoP GetHeads(Player player, GetHeadsInfoQ _)
    {
        var owned = new BitArray(Table<HeadCfgs>().Length);
        foreach (int head in player.Get<PlayerSettings>().Heads)
            if ((uint)head < (uint)owned.Length) owned[head] = true;
        return new(owned);
    }

    public void SetHead(Player player, SetHeadQ request)
    {
        var wardrobe = player.Get<PlayerSettings>();
        if (wardrobe.Heads.Contains(request.Index)) wardrobe.Head = request.Index;
    }

    public BuyHeadP BuyHead(Player player, BuyHeadQ request)
    {
        var (wardrobe, role) = (player.Get<PlayerSettings>(), player.Role);
        if (wardrobe.Heads.Contains(request.Index)) return new(BuyHeadResult.Again);
        if (Cfg.UsableHeads.OfType<BuyHeadCfg>().FirstOrDefault(head => head.HeadId == request.Index) is not { } offer)
            return new(BuyHeadResult.NoMoney);
        ref int balance = ref role.Gold;
        if (offer.MoneyType == MoneyType.Diamond) balance = ref role.Diamond;
        if (offer.MoneyType == MoneyType.DuelCoin) balance = ref player.Get<PlayerCards>().Coins;
        if (balance < offer.Price) return new(BuyHeadResult.NoMoney);
        balance -= offer.Price;
        wardrobe.Heads.Add(request.Index);
        return new(BuyHeadResult.Success);
    }

    /// <summary>Frame 0 stands for none: everybody has it, and it is never listed.</summary>
    bool IsEarned(PlayerSettings wardrobe, FrameCfg frame) =>
        frame.FrameId != 0 && wardrobe.Achievements.GetValueOrDefault(frame.RequireAchiType) >= frame.RequireAchiTimes;

    public GetHeadFramesP GetFrames(Player player, GetHeadFramesQ _)
    {
        var wardrobe = player.Get<PlayerSettings>();
        return new(wardrobe.Frame, [.. Cfg.UsableFrames.Where(frame => IsEarned(wardrobe, frame)).Select(frame =>
            new FrameInfo(frame.FrameId, wardrobe.Rewarded.Contains(frame.FrameId)))]);
    }

    public ClickFrameP ClickFrame(Player player, ClickFrameQ request)
    {
        var wardrobe = player.Get<PlayerSettings>();
        if (request.Index != 0)
        {
            if (Array.Find(Cfg.UsableFrames, frame => frame.FrameId == request.Index) is not { } frame || !IsEarned(wardrobe, frame))
                return new(ClickFrameResult.Invalid);
            if (wardrobe.Rewarded.Add(frame.FrameId) && frame.ExtraReward.ToCompound() is { } reward)
            {
                World.Grant(player, reward);
                return new(ClickFrameResult.GetedReward);
            }
        }
        wardrobe.Frame = request.Index;
        return new(ClickFrameResult.ChangedFrame);
    }

    public GetAchievementInfoP GetAchievements(Player player, GetAchievementInfoQ _) =>
        new([.. player.Get<PlayerSettings>().Achievements.Select(deed => new AchievementInfo((int)deed.Key, deed.Value))]);

    public void SetTheme(Player player, SetThemeIndexQ request)
    {
        if (Table<ThemeCfgs>()[request.Index] is not null) player.Get<PlayerSettings>().Theme = request.Index;
    }

    public void GetTheme(Player player, GetThemeIndexQ _) => player.Push(new NoticeThemeIndexP(player.Get<PlayerSettings>().Theme));

    [Command("dresses the phone in a theme")]
    public void Theme(Player player, int id)
    {
        SetTheme(player, new(id));
        GetTheme(player, new());
    }

    public UseGiftCodeP UseCode(Player player, UseGiftCodeQ request)
    {
        if (!GiftCode.All.TryGetValue(request.GiftCode.Trim(), out var code)) return new(UseGiftCodeResult.Invalid, null);
        if (!player.Get<PlayerSettings>().UsedCodes.Add(code.Text)) return new(UseGiftCodeResult.AccountUsed, null);
        if (code.IsSingleUse && !World.State.Get<SpentCodes>(0).Texts.Add(code.Text))
        {
            player.Get<PlayerSettings>().UsedCodes.Remove(code.Text);
            return new(UseGiftCodeResult.AlreadyUsed, null);
        }
        World.Grant(player, code.Reward);
        return new(UseGiftCodeResult.Success, code.Reward);
    }
}
