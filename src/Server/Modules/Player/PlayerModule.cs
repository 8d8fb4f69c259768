using System.Collections;
using System.Collections.Specialized;
using NetMsg.Gate;

namespace Kelvarin.Server;

/// <summary>A player's balances, stamina, guides and phone level, and the profile that others see.</summary>
sealed class PlayerModule : Module
{
    const int MaxNameLength = 16, Guides = (int)GuideNameEnum.End, MaxPerRequest = 200;

    /// <summary>Returns the sanitized form of a requested name; empty if nothing valid remains.</summary>
    public static string SanitizeName(string wanted) => PlayerText.Sanitize(wanted, MaxNameLength);

    public override void OnFirstLogin(Player player)
    {
        var role = player.Role;
        // Add, so that grants from other modules are kept.
        role.Gold += 5000;
        role.Diamond += 500;
        role.Day = World.Today;
        // Enough for two phone levels.
        role.DataExp += Table<UpgradeCfg>().Table.Take(2).Sum(level => level.ExpDataCost);
        role.Stamina = new(Table<PlayerCfg>().StaminRecoverMax, 0);
    }

    /// <summary>Sends the client its player data. This must precede all other pushes after a login.</summary>
    public void PushPlayerInfo(Player player)
    {
        var role = player.Role;
        // A client counts as idle until it reports otherwise.
        (role.Since, role.Idle) = (World.Now, true);
        role.Stamina = role.Stamina.Recover(World.Now, Table<PlayerCfg>());
        bool isNewDay = BeginDay(role);
        // A lesson is taught until it is won, even if its guide came to the end before.
        foreach (var guide in World.Module<CardModule>().GuidesToCome(player)) role.Guides &= ~(1 << (int)guide);
        player.Push(new LoginInfoP(player.Id, role.Sex, Age: 0, role.Gold, role.Diamond, role.DataExp, role.Stamina.Value,
            new BitArray([role.Guides]) { Length = Guides }, role.Stamina.Since, role.OnlineToday,
            World.Module<AppModule>().GetAppsInfo(player)));
        if (isNewDay) NotifyNewDay(player);
    }

    public override void OnLogout(Player player) => player.Role.OnlineToday += Math.Max(0, World.Now - player.Role.Since);

    public override void OnTick(Player player)
    {
        var role = player.Role;
        var stamina = role.Stamina.Recover(World.Now, Table<PlayerCfg>());
        if (stamina != role.Stamina)
        {
            role.Stamina = stamina;
            PushStamina(player);
        }
        if (!BeginDay(role)) return;
        NotifyNewDay(player);
        player.Push(new DayRefreshP());
    }

    /// <summary>Starts the player's new day; returns false if it has already started.</summary>
    bool BeginDay(Role role)
    {
        if (role.Day == World.Today) return false;
        (role.Day, role.OnlineToday, role.Since) = (World.Today, 0, World.Now);
        return true;
    }

    void NotifyNewDay(Player player)
    {
        foreach (var module in World.Modules) module.OnNewDay(player);
    }

    /// <summary>Corrects the client, which otherwise counts its own stamina.</summary>
    public void PushStamina(Player player) => player.PushState(() => new RecoveryStaminaP(player.Role.Stamina.Value));

    /// <summary>Spends stamina. Returns false, spending nothing, if there isn't enough.</summary>
    public bool TakeStamina(Player player, int amount)
    {
        var stamina = player.Role.Stamina;
        if (stamina.Value < amount) return false;
        player.Role.Stamina = stamina.Change(stamina.Value - amount, World.Now, Table<PlayerCfg>());
        return true;
    }

    /// <summary>Whether the player can take in the whole reward now. Ask it before taking a payment.</summary>
    public bool HasRoomFor(Player player, CompoundReward reward) => reward.FitsWhole(player.Role.Stamina.Value, Table<PlayerCfg>());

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

    [Command("restarts the server's random numbers from a seed")]
    public void Seed(int seed) => World.Random = new(seed);

    [Command("starts the player's next day")]
    public void Day(Player player) => player.Role.Day--;

    [Command("grants a reward; an online player sees new balances after the next login")]
    public void Give(Player player, RewardType kind, int amount, int id) => World.Grant(player, new(kind, [id], amount));

    [Command("marks a guide as not done; it runs again after the next login")]
    public void Guide(Player player, GuideNameEnum guide) => player.Role.Guides &= ~(1 << (int)guide);

    [Command("sets the stamina")]
    public void Stamina(Player player, int value)
    {
        player.Role.Stamina = player.Role.Stamina.Change(value, World.Now, Table<PlayerCfg>());
        PushStamina(player);
    }

    [Command("disconnects the player, as when the server shuts down")]
    public void Kick(Player player)
    {
        player.Push(new KickByGmP(""));
        player.Connection?.Close();
    }

    [Command("ignores the player's further requests, like a dead connection")]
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
        var apps = player.Get<PlayerApps>();
        if (Table<UpgradeCfg>()[apps.SystemLevel] is not { } level || player.Role.DataExp < level.ExpDataCost) return;
        player.Role.DataExp -= level.ExpDataCost;
        apps.SystemLevel++;
        World.Module<CharacterModule>().Continue(player, apps.SystemLevel);
    }

    public GetPlayerDynamicP GetDynamics(Player _, GetPlayerDynamicQ request) => GetDynamics(request.Tags, [request.PlayerId]);

    public GetPlayerDynamicP GetDynamics(Player _, GetPlayersDynamicQ request) => GetDynamics(request.Tags, request.PlayerIds);

    /// <summary>Unknown ids are skipped.</summary>
    GetPlayerDynamicP GetDynamics(BitVector32 tags, List<long> ids) =>
        new(tags, [.. ids.Distinct()
            .Take(MaxPerRequest)
            .Select(World.FindProfile)
            .OfType<Profile>()
            .Select(profile => profile.ToMessage((PlayerDynamicTag)tags.Data))]);
}
