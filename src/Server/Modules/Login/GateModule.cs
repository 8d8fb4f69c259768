using System.Security.Cryptography;
using System.Text;
using NetMsg.Gate;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Server;

/// <summary>Accounts, login tickets, logins and role creation.</summary>
sealed class GateModule : Module
{
    public const int GameId = 1;

    /// <summary>Ticket lifetime in seconds: a player may watch the opening film between sign-in and login.</summary>
    const int TicketLifetime = 3600;

    /// <summary>Seconds by which the client's clock may differ.</summary>
    const int ClockTolerance = 300;

    const int MaxTickets = 8, DigestLength = 27;

    /// <summary>The maintenance notice. While it isn't empty, the services are closed.</summary>
    public string Notice { get; private set; } = "";

    [Command("closes the services with a notice; an empty one opens them")]
    public void Maintenance(string notice) => Notice = notice;

    /// <summary>Creates an account for the account service. Returns null on success, otherwise the reason.</summary>
    public CreateFailedReason? Register(string name, string digest)
    {
        if (!Table<LoginCfg>().IsNameLength(name.Length)) return CreateFailedReason.AccountLenInvalid;
        if (digest.Length != DigestLength) return CreateFailedReason.PasswordLenInvalid;
        var account = World.State.Get<Account>(name);
        if (account.Digest != "") return CreateFailedReason.AccountAlreadExists;
        account.Digest = digest;
        return null;
    }

    /// <summary>Verifies the signature and issues a ticket for the game server, or returns the reason for failure.</summary>
    public (Ticket Ticket, LoginFailedReason? Failure) SignIn(string name, string time, string sign)
    {
        if (!long.TryParse(time, out long seconds) || Math.Abs((double)seconds - World.Now) > ClockTolerance)
            return (default, LoginFailedReason.Timeout);
        // Don't look up invalid names: each look-up adds a row to the cache.
        var account = Table<LoginCfg>().IsNameLength(name.Length) ? World.State.Get<Account>(name) : new();
        if (account.Digest == "") return (default, LoginFailedReason.InvalidAccount);
        byte[] wanted = Encoding.UTF8.GetBytes(URL.Digest(time + account.Digest));
        if (!CryptographicOperations.FixedTimeEquals(wanted, Encoding.UTF8.GetBytes(sign)))
            return (default, LoginFailedReason.PasswordError);
        var ticket = new Ticket(Convert.ToHexString(RandomNumberGenerator.GetBytes(32)), World.Now);
        account.Tickets.RemoveAll(old => World.Now - old.Time > TicketLifetime);
        if (account.Tickets.Count == MaxTickets) account.Tickets.RemoveAt(0);
        account.Tickets.Add(ticket);
        return (ticket, null);
    }

    public HeartP Heartbeat(Connection _, HeartQ __) => new(World.Now);

    public LoginP LogIn(Connection connection, LoginQ request)
    {
        if (connection.Account is not null || request.GameId != GameId || !Table<LoginCfg>().IsNameLength(request.Account.Length))
            return new(LoginResult.InvalidToken);
        var account = World.State.Get<Account>(request.Account);
        int at = account.Tickets.FindIndex(ticket => ticket == new Ticket(request.Token, request.TimeStamp));
        if (at < 0) return new(LoginResult.InvalidToken);
        account.Tickets.RemoveAt(at);
        // Not Timeout, which tells the player that the phone's clock is wrong.
        if (World.Now - request.TimeStamp > TicketLifetime) return new(LoginResult.InvalidToken);
        connection.Account = request.Account;
        if (account.PlayerId == 0) return new(LoginResult.NotExists);
        Enter(connection, account.PlayerId);
        return new(LoginResult.Success);
    }

    /// <summary>Creates a role, only for the account that this connection has authenticated as.</summary>
    public CreateP Create(Connection connection, CreateQ request)
    {
        string name = PlayerModule.SanitizeName(request.Name);
        if (connection.Account is null || connection.Account != request.Account || connection.Player is not null || name == "")
            return new(CreateResult.Again, 0);
        var account = World.State.Get<Account>(connection.Account);
        if (account.PlayerId != 0) return new(CreateResult.Again, 0);
        account.PlayerId = World.State.Get<PlayerIds>(0).Next++;
        var role = World.State.Get<Role>(account.PlayerId);
        (role.Name, role.Sex) = (name, request.Sex == Sex.Male ? Sex.Male : Sex.Female);
        Enter(connection, account.PlayerId);
        return new(CreateResult.Succ, account.PlayerId);
    }

    public void LogOut(Connection connection, UnLoginQ _) => connection.Close();

    void Enter(Connection connection, long id)
    {
        var player = World.LogIn(connection, id, new KickByReloginP());
        foreach (var module in World.Modules)
            if (player.Role.Welcomed.Add(module.GetType().Name)) module.OnFirstLogin(player);
        foreach (var module in World.Modules) module.OnBeforeLogin(player);
        World.Module<PlayerModule>().PushPlayerInfo(player);
        foreach (var module in World.Modules) module.LimitWaits(player);
        foreach (var module in World.Modules) module.OnLogin(player);
    }
}
