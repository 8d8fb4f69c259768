using NetMsg.Gate;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>
/// Skips the login screens, for scripts and benchmarks. An unknown name gets a new account and role. Its first evening is over, so that no
/// guide covers the phone.
/// </summary>
/// <param name="isNewcomer">Leaves all guides to a new role.</param>
public sealed class QuickLogin(string name, bool isNewcomer = false) : INotifierEventListener
{
    bool _isConnected;

    /// <summary>Describes what the login is waiting for.</summary>
    public string Awaited { get; private set; } = "the account service";

    public NotifierEventType AttentionEvents => NotifierEventType.ConnectSuccess;
    public void DispatchEvent(NotifierEvent e) => _isConnected = true;

    public static string AccountOf(string name) => $"visitor{name}";

    public async Task Run()
    {
        if (Gate.IsConnected) Gate.DoUnLogin();
        // The login scene would answer the new connection with a login of its own, and the phone needs its player.
        if (AssetManager.CurrentScene is not ("" or LoadScene.DiaryLaunch)) LoadScene.Load(LoadScene.DiaryLaunch, silent: true);
        string service = (await Task.Run(LoginConfig.Load)).LoginServerUrl, account = AccountOf(name), digest = account.ToSha1();
        await Ask<ICreateState>(URL.CreateAccount(service, account, digest, "undefined", "undefined"));
        long time = TimerManager.UtcTimeStamp;
        if (await Ask<ILoginState>(
            URL.LoginAccount(service, account, time, (time + digest).ToSha1(), 0)) is not LoginSuccess { Server: { } server } ticket)
            throw new InvalidOperationException($"the account service doesn't let \"{account}\" in");

        Awaited = "the game server";
        Notifier.Register(this);
        Gate.Connect(server);
        while (!_isConnected) await Task.Yield();
        var reply = await Gate.DoLoginAsync(server.GameId, account, ticket.Time, ticket.Token!);
        bool isNewRole = reply.Result == LoginResult.NotExists;
        if (isNewRole) Gate.DoCreate(account, name, Sex.Female);
        while (Player.Instance is not { IsInitialized: true }) await Task.Yield();
        if (isNewRole && !isNewcomer) EndGuides(Player.Current);
        Notifier.UnRegister(this);
        Awaited = "the home page";
        LoadScene.Load(LoadScene.MainScene, silent: true);
        while (HomePage.Instance is null) await Task.Yield();
    }

    /// <summary>Marks all guides as done, except the lessons of the card duel, which begin only when the player asks for them.</summary>
    public static void EndGuides(Player player)
    {
        for (var guide = GuideNameEnum.FirstCallIn; guide <= GuideNameEnum.BreedGuide; guide++) player.Guides[guide] = true;
        player.Chat.BeginNpcChat(player.Cfg<NpcCfgs>().FirstFriend);
    }

    static async Task<T?> Ask<T>(string address) => JsonRecords.Read<T>(await Web.Get(address));
}
