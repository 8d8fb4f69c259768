/*
 * Turns the JSON answer into an object whose type is the outcome. UnionFormatter finds the tag and
 * Variant reads what follows it: a single value by position for a failure or a closed service, but
 * members matched by key for a success.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Script.AOT.JsonFormatters;

/// <summary>The account service's answer to a log-in.</summary>
[JsonConverter(typeof(LoginStateFormatter))]
public interface ILoginState;

/// <summary>What the game server wants to see: the time and token, and where it is.</summary>
public sealed class LoginSuccess : ILoginState
{
    public int Time { get; set; }
    public string? Token { get; set; }
    public ServerInfo? Server { get; set; }
}

public sealed class LoginFailed(LoginFailedReason reason) : ILoginState
{
    public LoginFailedReason Reason { get; } = reason;
}

public sealed class LoginClosed(string reason) : ILoginState
{
    public string Reason { get; } = reason;
}

/// <summary>The game server to connect to.</summary>
public sealed class ServerInfo
{
    public int GameId { get; set; }
    public string? Host { get; set; }
    public int Port { get; set; }
}

/// <summary>
/// Numbers from the answer are cast to this enum, so its order must stay that of the service: 3 is
/// ServerFull.
/// </summary>
public enum LoginFailedReason
{
    LoginClosed,
    InvalidAccount,
    PasswordError,
    ServerFull,
    Timeout,
    WorkDayTimeFull,
    HoliDayTimeFull,
    TotalTimeFull,
}

public sealed class LoginStateFormatter : UnionFormatter<ILoginState>
{
    protected override ILoginState? Variant(string tag, ref Utf8JsonReader reader) => tag switch
    {
        "LoginSuccess" => ReadSuccess(ref reader),
        "LoginFailed" => new LoginFailed((LoginFailedReason)NextInt(ref reader)),
        "LoginClosed" => new LoginClosed(NextText(ref reader)),
        _ => null,
    };

    /// <summary>
    /// Reads exactly three members behind the tag, in whatever order they come. An unknown one uses
    /// up a turn, and when the object ends sooner, Next throws.
    /// </summary>
    static LoginSuccess ReadSuccess(ref Utf8JsonReader reader)
    {
        var success = new LoginSuccess();
        for (int i = 0; i < 3; i++)
        {
            switch (Next(ref reader))
            {
                case "Time": success.Time = reader.GetInt32(); break;
                case "Token": success.Token = reader.GetString(); break;
                case "Server": success.Server = ReadServer(ref reader); break;
                // Steps over a nested object or array as a whole, so that the following Next finds
                // a member name.
                default: reader.Skip(); break;
            }
        }
        return success;
    }

    /// <summary>
    /// Starts on the opening brace, so a null server throws, and stops on the closing one, from
    /// where Next can go on. Missing keys leave 0 or null.
    /// </summary>
    static ServerInfo ReadServer(ref Utf8JsonReader reader)
    {
        if (reader.TokenType != JsonTokenType.StartObject) throw new JsonException();
        var server = new ServerInfo();
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            string name = reader.GetString()!;
            reader.Read();
            switch (name)
            {
                case "GameId": server.GameId = reader.GetInt32(); break;
                case "Host": server.Host = reader.GetString(); break;
                case "Port": server.Port = reader.GetInt32(); break;
                default: reader.Skip(); break;
            }
        }
        return server;
    }
}
