using System.IO.Compression;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Tests;
using Logics.Gates;
using NetMsg.App;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Tests;

/// <summary>The real game without a window, logged in and on its home page.</summary>
sealed class Phone : IDisposable
{
    static readonly string _built = AppContext.BaseDirectory.Replace("Desktop.Tests", "Desktop");

    readonly string _folder = Directory.CreateTempSubdirectory("kelvarin-phone-").FullName;
    readonly ManualTime _time;
    readonly List<string> _errors = [];
    readonly string _name;
    readonly LocalServices? _services;
    readonly TestServer? _server;

    public World World { get; }

    public static HomePage Home => HomePage.Instance!;
    public static ApplicationSets Apps => Player.Instance!.AppSets;
    public static AppPage[] Pages => [Home.InitAppPages[0], .. Home.Grid.Object.Children.Select(page => page.Get<AppPage>()!)];

    /// <summary>Errors that contain this text don't fail the test.</summary>
    public string? ExpectedError { get; set; }

    /// <param name="sharesClock">
    /// The services run in this process and on the game's clock, so that <see cref="Sleep"/> can let days pass. They can't crash alone.
    /// </param>
    /// <param name="save">A zip of a data folder without its assets. The clock, which the services share, starts when it was made.</param>
    public Phone(bool logIn = true, bool sharesClock = false, string? save = null, TestServer? town = null, string name = "小灯")
    {
        _time = new(save is null ? ManualTime.Evening : TimeOf(save));
        World = new(_time);
        GameFolder.Root = _folder;
        // A frame always has time left, however slow the machine is.
        FrameDispatcher.Time = _time;
        ZipFile.ExtractToDirectory(Path.Combine(_built, "BuiltIn", "assets"), Path.Combine(_folder, "Assets"));
        if (save is not null) ZipFile.ExtractToDirectory(save, _folder);
        _name = name;
        if (sharesClock || save is not null) town = _server = new(_time, save);
        else if (town is null) _services = new(_folder, program: Path.Combine(_built, "Kelvarin.Desktop"), start: ManualTime.Evening);
        if (save is not null) _server!.Run(GiveAccountToFirstPlayer);
        LoginConfig.Services = _services is null ? () => town!.Services.Address : _services.Address;
        Log.MessageLogged += Hear;
        Logic.Initialize();
        AssetManager.InitDatabase();
        // As the splash screen does; a game without a login ends at the launcher, which reads the save.
        DiaryPersistent.Load();
        if (logIn) LogIn();
    }

    /// <summary>A zip has no time zones; ours are made in UTC.</summary>
    static DateTimeOffset TimeOf(string save)
    {
        using var zip = ZipFile.OpenRead(save);
        return new(zip.Entries.Max(entry => entry.LastWriteTime.DateTime), TimeSpan.Zero);
    }

    /// <summary>Whoever made the save had an account with a password.</summary>
    void GiveAccountToFirstPlayer() =>
        _server!.Services.World.State.Get<Server.Account>(QuickLogin.AccountOf(_name)).PlayerId = new Server.PlayerIds().Next;

    public void LogIn()
    {
        var login = new QuickLogin(_name).Run();
        Until(() => login.IsCompleted);
        login.GetAwaiter().GetResult();
        AwaitIcons();
    }

    /// <summary>Logs out, ends the services, lets time pass, and logs in to new ones.</summary>
    public void Sleep(TimeSpan time)
    {
        var (server, id) = (_server!, Player.Current.PlayerId);
        Gate.DoUnLogin();
        Until(() => !server.IsOnline(id));
        server.Restart();
        _time.Advance(time.TotalSeconds);
        LogIn();
    }

    /// <summary>Lets the services do what they do every second. They have only real seconds, and the game's pass faster.</summary>
    public void Tick() => _server?.Tick();

    /// <summary>Runs a line in the services' console.</summary>
    public string Command(string line) => _server?.Command(line) ?? _services!.Command(line);

    void Hear(LogEntry entry)
    {
        // Other tests also log outside any game.
        if (Log.CurrentGame() != World) return;
        if (ExpectedError is not null && entry.Message.Contains(ExpectedError)) return;
        if (entry.Type is LogType.Exception or LogType.Error) _errors.Add($"{entry.Message}\n{entry.StackTrace}");
    }

    public void Frame(double seconds = 1 / 60.0)
    {
        _time.Advance(seconds);
        World.NextFrame();
        Assert.True(_errors.Count == 0, $"Seed {Soak.Seed}: {_errors.FirstOrDefault()}");
    }

    /// <summary>The game's time hardly moves meanwhile, so that a slow server doesn't count as lost.</summary>
    public void Until(Func<bool> isDone, double frame = 0.001)
    {
        for (int frames = 0; !isDone(); frames++, Thread.Sleep(2))
        {
            if (frames == 25_000) Assert.Fail($"it never happened; the screen shows {FrameStack.Top} and {ShownBoxes()}");
            Frame(frame);
        }
    }

    static string ShownBoxes() => CanvasHelper.Instanse is not { } canvas ? "no boxes"
        : string.Join(", ", canvas.DisplayArea.Object.Children.Where(box => box.IsActiveInTree).Select(box => box.Name));

    /// <summary>Plays on until a task of the models is done.</summary>
    public T Wait<T>(Func<CoroutineTask<T>> start) => HeadlessClient.Wait(start, isDone => Until(isDone));

    /// <inheritdoc cref="Wait{T}"/>
    public void Wait(Func<CoroutineTask> start) => Wait(async CoroutineTask<bool> () =>
    {
        await start();
        return true;
    });

    /// <summary>Long enough for a long press and for a page to arrive.</summary>
    public void Settle(int frames = 60)
    {
        for (int i = 0; i < frames; i++) Frame();
    }

    /// <summary>They come as the frames have time for them.</summary>
    public void AwaitIcons()
    {
        Until(() => Pages.Sum(page => page.Boxs.Count(box => box.AppId != 0)) >= Apps.GetApplicationIds().Count);
        Settle();
    }

    public void Feed(params InputEvent[] inputs)
    {
        foreach (var input in inputs) World.Input.Feed(input);
        Frame();
    }

    public static int AddDragon()
    {
        int id = 1000 + Apps.GetAppNumByType(AppType.Breed);
        Apps.Dispatch(new InstallP(id, (int)AppType.Breed, new(id, 1), InstallResult.Success), null);
        return id;
    }

    public void Install(int dragons)
    {
        for (; dragons > 0; dragons--)
        {
            int id = AddDragon();
            _ = Home.InstallNewApp(id, false);
            Until(() => Pages.Any(page => page.Contains(id)));
        }
    }

    public void OpenStore()
    {
        WindowManager.Show(AppType.AppStore);
        Until(() => !Home.IsVisible);
    }

    /// <summary>Ends in the frame in which the new home page wakes, before it has pages.</summary>
    public void LoadAnew()
    {
        var former = Home;
        LoadScene.Load(LoadScene.MainScene, silent: true);
        Until(() => HomePage.Instance is { } home && home != former);
    }

    public void Dispose()
    {
        Log.MessageLogged -= Hear;
        World.Dispose();
        _services?.Dispose();
        _server?.Dispose();
        Directory.Delete(_folder, recursive: true);
    }
}
