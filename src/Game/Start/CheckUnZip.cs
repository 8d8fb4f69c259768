/*
 * Drives start-up as a chain of asynchronous states, in which ChangeState does one state's work
 * and then calls itself with the next. OnWake must initialise the logic before OnFirstFrame builds
 * the view and enters the chain. Unpacking runs on a worker thread, which passes its progress to
 * OnFrame through _unpacked and learns of a quit through _quit. An exception in a state ends in
 * the catch block of ChangeState, which either unpacks again at once or asks the player to retry.
 */
namespace Kelvarin.Game;

/// <summary>The first component to run: creates the game's root, unpacks new assets, and opens the launcher.</summary>
public sealed class CheckUnZip : AssetRepeaterWidget
{
    enum StateType { CheckPermission, CheckUnZipAsset, UnZipAsset, CheckVersion }

    /// <summary>In English, because nothing else would be legible.</summary>
    const string NoChineseFont =
        "This system has no Chinese font, so the game's texts show as boxes.\nInstall Noto Sans CJK and start again.";

    const float _messageTime = 10;

    /// <summary>What the apps may ask for.</summary>
    static readonly AppPermissionType[] _permissions =
    [
        AppPermissionType.FineLocation, AppPermissionType.CoarseLocation, AppPermissionType.Camera, AppPermissionType.Microphone,
        AppPermissionType.ExternalStorageRead, AppPermissionType.ExternalStorageWrite,
    ];

    readonly CancellationTokenSource _quit = new();
    readonly TimerValueRef _messageTimer = new();
    Action? _proceed;
    UnpackView _view = null!;
    /// <summary>
    /// Written by the worker thread and read by the main one, hence the Volatile calls. It isn't
    /// reset, so 0 means that this start has reported no unpacking progress yet.
    /// </summary>
    float _unpacked;
    bool _isReady;

    /// <summary>Creates the first scene.</summary>
    /// <param name="proceed">Runs instead of opening the launcher, once the assets are installed.</param>
    public static void Open(Action? proceed = null) => new SceneObject("start").Add(new CheckUnZip { _proceed = proceed });

    protected override void OnWake() => _isReady = Logic.Initialize();

    protected override void OnFirstFrame()
    {
        // Without the logic no state is entered and _view stays null, which is why OnFrame and
        // OnDestroy test it.
        if (!_isReady) return;
        _view = new UnpackView(Object);
        ChangeState(Logic.Settings.PermissionsAtStart ? StateType.CheckPermission : StateType.CheckUnZipAsset);
    }

    protected override void OnFrame() => _view?.ProcessImg.FillAmount = Volatile.Read(ref _unpacked);

    protected override void OnDestroy() => _view?.Dispose();

    /// <summary>The next start may come soon, and unpacks into the same folder.</summary>
    protected override void OnQuit() => _quit.Cancel();

    /// <summary>
    /// Callers can't await or observe an async void method, so a state's failure has to be handled
    /// in here.
    /// </summary>
    async void ChangeState(StateType state)
    {
        try
        {
            switch (state)
            {
                case StateType.CheckPermission:
                    await Object.Add<ReqPermissionPanel>().Check(_permissions);
                    ChangeState(StateType.CheckUnZipAsset);
                    break;
                case StateType.CheckUnZipAsset:
                    _view.ProcessInfo.Text = PreludeText.CheckUnZipAsset;
                    await AwaiterHelper.Yield;
                    ChangeState(BuiltInAssets.IsInstalled ? StateType.CheckVersion : StateType.UnZipAsset);
                    break;
                case StateType.UnZipAsset:
                    _view.ProcessObj.IsActive = true;
                    await UnZipAsset();
                    _view.ProcessObj.IsActive = false;
                    ChangeState(StateType.CheckVersion);
                    break;
                case StateType.CheckVersion:
                    AssetManager.InitDatabase();
                    DiaryPersistent.Load();
                    Database.StartBackups();
                    if (!Font.HasChinese) PlainMessage.Show(NoChineseFont, confirm: "OK");
                    if (_proceed is null) LoadScene.Load(LoadScene.DiaryLaunch);
                    else _proceed();
                    break;
            }
        }
        catch (Exception e)
        {
            BuiltInAssets.Forget();
            // With no progress in this start, the assets date from an earlier one and are replaced
            // without asking. After an unpacking that reported, say, 1, a second failure in
            // CheckVersion finds _unpacked above 0 and goes to the message below, so the two
            // states don't alternate forever.
            if (state == StateType.CheckVersion && _unpacked == 0)
            {
                Log.Warning($"The assets of an earlier start are damaged, and are unpacked again: {e.Message}");
                ChangeState(StateType.UnZipAsset);
                return;
            }
            Log.Exception(e, "Installing the game's assets");
            PlainMessage.Show(
                StoreException.ErrorOf(e) == StoreError.DiskFull ? "磁盘空间不足，游戏资源没能装好。\n请清理一些空间，然后点确定再试一次。" : "游戏资源没能装好。\n点确定再试一次。",
                TryAgain);
        }
    }

    void TryAgain()
    {
        ShowMessage("上次没有装好，这次从头再装一遍");
        ChangeState(StateType.CheckUnZipAsset);
    }

    async Task UnZipAsset()
    {
        _view.ProcessInfo.Text = PreludeText.LoadingZipAsset;
        await AwaiterHelper.Yield;
        _view.ProcessInfo.Text = PreludeText.OnUnZipAsset;
        await Task.Run(() => BuiltInAssets.Unpack(done =>
        {
            _quit.Token.ThrowIfCancellationRequested();
            Volatile.Write(ref _unpacked, done);
        }));
        // Reached only if Unpack returned normally, since the await rethrows its exception and
        // leaves this method.
        BuiltInAssets.MarkInstalled();
    }

    /// <summary>Shows a text below the progress bar for ten seconds.</summary>
    public void ShowMessage(string text)
    {
        _view.MessageObj.GetInChildren<Label>()!.Text = text;
        _view.MessageObj.IsActive = true;
        // Without this, a text shown 4 seconds after another would be hidden by the older timer
        // after 6 seconds instead of 10.
        _messageTimer.Stop();
        this.AddTimer(_messageTime, () => _view.MessageObj.IsActive = false, valueRef: _messageTimer);
    }
}
