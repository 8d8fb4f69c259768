using Kelvarin.Battles;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Logics.Gates;
using NetMsg.Gate;
using Script.AOT.JsonFormatters;
using Script.AssetManagers;

namespace Kelvarin.Tests;

/// <summary>
/// The game's own client without a window: the player's models as the screens use them. The static members are about the current one.
/// </summary>
public sealed class HeadlessClient : IDisposable
{
    readonly World _world = new(new TestClock());

    public HeadlessClient()
    {
        GameFolder.Root = Directory.CreateTempSubdirectory("kelvarin-phone-").FullName;
        TimerManager.Initialize();
        AssetManager.Initialize();
        AssetManager.InitDatabase();
        Database.Initialize();
        foreach (object table in Tables.All.All)
            AssetManager.UpdateResource(table.GetType().Name.Config(), DatabaseHelper.Serialize(table), 1);
    }

    public static Player Player => Player.Instance!;

    /// <summary>Plays one frame of this client, which then is the current one.</summary>
    public void Frame()
    {
        _world.Enter();
        Update();
    }

    public T Do<T>(Func<T> work)
    {
        _world.Enter();
        return work();
    }

    static void Update()
    {
        FrameDispatcher.Update();
        TimerManager.Update();
        Gate.Update();
        Notifier.Update();
    }

    public static void Until(Func<bool> reached)
    {
        for (long end = Environment.TickCount64 + 20_000; !reached(); Thread.Sleep(1))
        {
            Assert.True(Environment.TickCount64 < end, "it never came to that");
            Update();
        }
    }

    /// <summary>Plays on until a task of the models is done.</summary>
    public static T Wait<T>(Func<CoroutineTask<T>> start) => Wait(start, Until);

    /// <param name="until">Lets time pass until a condition holds.</param>
    public static T Wait<T>(Func<CoroutineTask<T>> start, Action<Func<bool>> until)
    {
        (bool isDone, T result) = (false, default!);
        Run();
        until(() => isDone);
        return result;

        async void Run()
        {
            result = await start();
            isDone = true;
        }
    }

    public static void Wait(Func<CoroutineTask> start) => Wait(async CoroutineTask<bool> () =>
    {
        await start();
        return true;
    });

    /// <summary>From the account to the home page; makes a role where there is none.</summary>
    public static LoginResult LogIn(string account, LoginSuccess ticket, string? newName = null)
    {
        var screen = new LoginScreen();
        Notifier.Register(screen);
        Gate.Connect(ticket.Server!);
        Until(() => screen.IsConnected);
        Notifier.UnRegister(screen);
        LoginResult? result = null;
        Run();
        Until(() => result is not null);
        if (result == LoginResult.NotExists && newName is not null) Gate.DoCreate(account, newName, Sex.Male);
        if (result == LoginResult.Success || newName is not null) Until(() => Player.Instance is { IsInitialized: true });
        return result!.Value;

        async void Run() => result = (await Gate.DoLoginAsync(ticket.Server!.GameId, account, ticket.Time, ticket.Token!)).Result;
    }

    /// <summary>
    /// Waits until the server has handled the last requests, which a new login could otherwise overtake. Does nothing without a login.
    /// </summary>
    public static void LogOut(TestServer server)
    {
        if (Player.Instance is not { PlayerId: var id }) return;
        Gate.DoUnLogin();
        Until(() => !server.IsOnline(id));
    }

    sealed class LoginScreen : INotifierEventListener
    {
        public bool IsConnected { get; private set; }
        public NotifierEventType AttentionEvents => NotifierEventType.ConnectSuccess;
        public void DispatchEvent(NotifierEvent e) => IsConnected = true;
    }

    public void Dispose()
    {
        _world.Enter();
        string folder = GameFolder.Root;
        Gate.Close();
        Database.Close();
        AssetManager.Close();
        FrameDispatcher.Close();
        Notifier.Clear();
        _world.Dispose();
        Directory.Delete(folder, recursive: true);
    }
}
