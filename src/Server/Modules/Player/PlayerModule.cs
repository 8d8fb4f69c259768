using System.Collections;
using System.Collections.Specialized;
using NetMsg.Gate;

namespace Kelvarin.Server;

/// <summary>The player's own things: balances, stamina, guides, the phone's level; and what others see.</summary>
sealed class PlayerModule : Module
{
    const int LongestName = 16, Guides = (int)GuideNameEnum.End, MostAtOnce = 200;

    /// <summary>The name that somebody gets who asks for this one; empty for none.</summary>
    public static string SanitizeName(string wanted) => PlayerText.Sanitize(wanted, LongestName);

    public override void OnFirstLogin(Player player)
    {
        var role = player.Role;
        // What other modules have given stays.
        role.Gold += 5000;
        role.Diamond += 500;
        role.Day = World.Today;
        // Enough for two levels of the phone.
        role.DataExp += Table<UpgradeCfg>().Table.Take(2).Sum(level => level.ExpDataCost);
        role.Stamina = new(Table<PlayerCfg>().StaminRecoverMax, 0);
        // All guides count as shown as long as there are none.
        role.Guides = (1 << Guides) - 1;
    }

    /// <summary>Tells the client who it is. It knows nothing before, so this comes ahead of everything else.</summary>
    public void PushPlayerInfo(Player player)
    {
        var role = player.Role;
        // A client that starts counts as idle until it says otherwise.
        (role.Since, role.Idle) = (World.Now, true);
        role.Stamina = role.Stamina.Recover(World.Now, Table<PlayerCfg>());
        bool isNewDay = BeginDay(role);
        player.Push(new LoginInfoP(player.Id, role.Sex, Age: 0, role.Gold, role.Diamond, role.DataExp, role.Stamina.Value,
            new BitArray([role.Guides]) { Length = Guides }, role.Stamina.Since, role.OnlineToday,
            World.Module<AppModule>().GetAppsInfo(player)));
        if (isNewDay) TellNewDay(player);
    }

    public override void OnLogout(Player player) => player.Role.OnlineToday += Math.Max(0, World.Now - player.Role.Since);

    public override void OnTick(Player player)
    {
        var role = player.Role;
        var stamina = role.Stamina.Recover(World.Now, Table<PlayerCfg>());
        if (stamina != role.Stamina)
        {
            role.Stamina = stamina;
            player.Push(new RecoveryStaminaP(stamina.Value));
        }
        if (!BeginDay(role)) return;
        TellNewDay(player);
        player.Push(new DayRefreshP());
    }

    /// <summary>False when it has begun already.</summary>
    bool BeginDay(Role role)
    {
        if (role.Day == World.Today) return false;
        (role.Day, role.OnlineToday, role.Since) = (World.Today, 0, World.Now);
        return true;
    }

    void TellNewDay(Player player)
    {
        foreach (var module in World.Modules) module.OnNewDay(player);
    }

    /// <summary>False, and nothing taken, when there isn't so much.</summary>
    public bool TakeStamina(Player player, int amount)
    {
        var stamina = player.Role.Stamina;
        if (stamina.Value < amount) return false;
        player.Role.Stamina = stamina.Change(stamina.Value - amount, World.Now, Table<PlayerCfg>());
        return true;
    }

    public override bool Grant(Player player, CompoundReward reward)
    {
        var role = player.Role;
        switch (reward.Type)
        {
            case RewardType.Gold: role.Gold = Balance.Add(role.Gold, reward.Amount); return true;
            case RewardType.Diamond: role.Diamond = Balance.Add(role.Diamond, reward.Amount); return true;
            case RewardType.DataExp: role.DataExp = Balance.Add(role.DataExp, reward.Amount); return true;
            case RewardType.Stamina:
                role.Stamina = role.Stamina.Change(Balance.Add(role.Stamina.Value, reward.Amount), World.Now, Table<PlayerCfg>());
                return true;
            default: return false;
        }
    }

    [Command("lets the player's next day begin")]
    public void Day(Player player) => player.Role.Day--;

    [Command("gives something; who is online sees balances at the next login only")]
    public void Give(Player player, RewardType kind, int amount, int id) => World.Grant(player, new(kind, [id], amount));

    [Command("sets the stamina")]
    public void Stamina(Player player, int value)
    {
        player.Role.Stamina = player.Role.Stamina.Change(value, World.Now, Table<PlayerCfg>());
        player.Push(new RecoveryStaminaP(player.Role.Stamina.Value));
    }

    [Command("sends the player away, as when the server closes")]
    public void Kick(Player player)
    {
        player.Push(new KickByGmP(""));
        player.Connection?.Close();
    }

    [Command("hears nothing more of what the player asks, as on a dead line")]
    public void Ignore(Player player) => player.Connection?.IgnoresRequests = true;

    public void ChangeName(Player player, ChangeNameQ request)
    {
        string name = SanitizeName(request.Name);
        int cost = Table<SetCfg>().ChangeNameCost;
        if (name == "" || player.Role.Diamond < cost) return;
        player.Role.Diamond -= cost;
        player.Role.Name = name;
    }

    public void SetGuide(Player player, SetGuideQ request)
    {
        if (request.Flag is > 0 and < Guides) player.Role.Guides |= 1 << request.Flag;
    }

    public void ChangeIdle(Player player, ChangeIdleQ request) => player.Role.Idle = request.Idle;

    public void UpgradePhone(Player player, UpgradeSystemLevelQ _)
    {
        var book = player.Get<PlayerApps>();
        if (Table<UpgradeCfg>()[book.SystemLevel] is not { } level || player.Role.DataExp < level.ExpDataCost) return;
        player.Role.DataExp -= level.ExpDataCost;
        book.SystemLevel++;
    }

    public GetPayNotifyUrlP GetPayUrl(Player _, GetPayNotifyUrlQ __) => new(World.PayUrl);

    public GetPayFlagsP GetPaid(Player player, GetPayFlagsQ _)
    {
        var flags = new BitArray(Table<PayCfg>().Length + 1);
        foreach (int id in player.Role.Paid) flags[id] = true;
        return new(flags);
    }

    public GetPlayerDynamicP GetDynamics(Player _, GetPlayerDynamicQ request) => GetDynamics(request.Tags, [request.PlayerId]);

    public GetPlayerDynamicP GetDynamics(Player _, GetPlayersDynamicQ request) => GetDynamics(request.Tags, request.PlayerIds);

    /// <summary>Who doesn't exist is left out.</summary>
    GetPlayerDynamicP GetDynamics(BitVector32 tags, List<long> ids) =>
        new(tags, [.. ids.Distinct()
            .Take(MostAtOnce)
            .Select(World.FindProfile)
            .OfType<Profile>()
            .Select(profile => profile.ToMessage((PlayerDynamicTag)tags.Data))]);
}
