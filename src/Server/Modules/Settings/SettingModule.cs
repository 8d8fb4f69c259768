using System.Collections;
using NetMsg.Gate;
using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>Heads, frames, achievements, themes and gift codes.</summary>
sealed class SettingModule : Module
{
    const int BoyHead = 1, GirlHead = 2;

    SetCfg Cfg => Table<SetCfg>();

    /// <summary>A new player wears the head of the figure that was chosen.</summary>
    public override void OnFirstLogin(Player player) =>
        player.Get<PlayerSettings>().Head = player.Role.Sex == Sex.Male ? BoyHead : GirlHead;

    /// <summary>Grants the default heads at every login, so that newly added ones arrive too.</summary>
    public override void OnLogin(Player player) =>
        player.Get<PlayerSettings>().Heads
            .UnionWith(Cfg.UsableHeads.Where(head => head.GainType == HeadGainType.Init).Select(head => head.HeadId));

    /// <summary>Increments an achievement counter, which may unlock a frame.</summary>
    public void CountAchievement(Player player, AchievementType achievement)
    {
        var achievements = player.Get<PlayerSettings>().Achievements;
        int times = achievements[achievement] = achievements.GetValueOrDefault(achievement) + 1;
        player.Push(new NoticeAchievementP(new((int)achievement, times)));
        foreach (var frame in Cfg.UsableFrames)
            if (frame.RequireAchiType == achievement && frame.RequireAchiTimes == times) player.Push(new NewHeadFrameP(frame.FrameId));
    }

    [Command("counts an achievement a number of times")]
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
        var settings = player.Get<PlayerSettings>();
        if (settings.Heads.Contains(request.Index)) settings.Head = request.Index;
    }

    public BuyHeadP BuyHead(Player player, BuyHeadQ request)
    {
        var (settings, role) = (player.Get<PlayerSettings>(), player.Role);
        if (settings.Heads.Contains(request.Index)) return new(BuyHeadResult.Again);
        if (Cfg.UsableHeads.OfType<BuyHeadCfg>().FirstOrDefault(head => head.HeadId == request.Index) is not { } offer)
            return new(BuyHeadResult.NoMoney);
        ref int balance = ref role.Gold;
        if (offer.MoneyType == MoneyType.Diamond) balance = ref role.Diamond;
        if (offer.MoneyType == MoneyType.DuelCoin) balance = ref player.Get<PlayerCards>().Coins;
        if (balance < offer.Price) return new(BuyHeadResult.NoMoney);
        balance -= offer.Price;
        settings.Heads.Add(request.Index);
        return new(BuyHeadResult.Success);
    }

    /// <summary>Frame 0 means no frame: every player has it, and it is never listed.</summary>
    bool IsEarned(PlayerSettings settings, FrameCfg frame) =>
        frame.FrameId != 0 && settings.Achievements.GetValueOrDefault(frame.RequireAchiType) >= frame.RequireAchiTimes;

    public GetHeadFramesP GetFrames(Player player, GetHeadFramesQ _)
    {
        var settings = player.Get<PlayerSettings>();
        return new(settings.Frame, [.. Cfg.UsableFrames.Where(frame => IsEarned(settings, frame)).Select(frame =>
            new FrameInfo(frame.FrameId, settings.Rewarded.Contains(frame.FrameId)))]);
    }

    public ClickFrameP ClickFrame(Player player, ClickFrameQ request)
    {
        var settings = player.Get<PlayerSettings>();
        if (request.Index != 0)
        {
            if (Array.Find(Cfg.UsableFrames, frame => frame.FrameId == request.Index) is not { } frame || !IsEarned(settings, frame))
                return new(ClickFrameResult.Invalid);
            var reward = settings.Rewarded.Contains(frame.FrameId) ? null : frame.ExtraReward.ToCompound();
            if (reward is not null && !World.Module<PlayerModule>().HasRoomFor(player, reward)) return new(ClickFrameResult.Invalid);
            settings.Rewarded.Add(frame.FrameId);
            if (reward is not null)
            {
                World.Grant(player, reward);
                return new(ClickFrameResult.GetedReward);
            }
        }
        settings.Frame = request.Index;
        return new(ClickFrameResult.ChangedFrame);
    }

    public GetAchievementInfoP GetAchievements(Player player, GetAchievementInfoQ _) =>
        new([.. player.Get<PlayerSettings>().Achievements.Select(achievement =>
            new AchievementInfo((int)achievement.Key, achievement.Value))]);

    public void SetTheme(Player player, SetThemeIndexQ request)
    {
        if (Table<ThemeCfgs>()[request.Index] is not null) player.Get<PlayerSettings>().Theme = request.Index;
    }

    public void GetTheme(Player player, GetThemeIndexQ _) => player.Push(new NoticeThemeIndexP(player.Get<PlayerSettings>().Theme));

    [Command("sets the phone's theme")]
    public void Theme(Player player, int id)
    {
        SetTheme(player, new(id));
        GetTheme(player, new());
    }

    public UseGiftCodeP UseCode(Player player, UseGiftCodeQ request)
    {
        if (!GiftCode.All.TryGetValue(request.GiftCode.Trim(), out var code)) return new(UseGiftCodeResult.Invalid, null);
        var (used, spent) = (player.Get<PlayerSettings>().UsedCodes, World.State.Get<SpentCodes>(0).Texts);
        if (used.Contains(code.Text)) return new(UseGiftCodeResult.AccountUsed, null);
        if (spent.Contains(code.Text)) return new(UseGiftCodeResult.AlreadyUsed, null);
        if (!World.Module<PlayerModule>().HasRoomFor(player, code.Reward)) return new(UseGiftCodeResult.NoRoom, null);
        used.Add(code.Text);
        if (code.IsSingleUse) spent.Add(code.Text);
        World.Grant(player, code.Reward);
        return new(UseGiftCodeResult.Success, code.Reward);
    }
}
