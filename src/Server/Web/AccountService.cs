using Script.AOT.JsonFormatters;

namespace Kelvarin.Server;

/// <summary>Registration and sign-in over HTTP. Clients read the replies by position: the type first, then its values.</summary>
sealed class AccountService(GameWorld world, Func<int> gamePort)
{
    readonly GateModule _gate = world.Module<GateModule>();

    public Task<object> Register(string account, string digest) => world.Run<object>(() =>
    {
        if (_gate.Notice != "") return new { State = nameof(CreateClosed), Reason = _gate.Notice };
        return _gate.Register(account, digest) is { } failure
            ? new { State = nameof(CreateFailed), Reason = (int)failure }
            : new { State = nameof(CreateSuccess) };
    });

    public Task<object> SignIn(string account, string time, string sign) => world.Run<object>(() =>
    {
        if (_gate.Notice != "") return new { State = nameof(LoginClosed), Reason = _gate.Notice };
        var (ticket, failure) = _gate.SignIn(account, time, sign);
        if (failure is { } reason) return new { State = nameof(LoginFailed), Reason = (int)reason };
        var server = new { GateModule.GameId, Host = "127.0.0.1", Port = gamePort() };
        return new { State = nameof(LoginSuccess), ticket.Time, ticket.Token, Server = server };
    });
}
