namespace Kelvarin.Game;

/// <summary>The first component to run: creates the game's root, unpacks new assets, and opens the launcher.</summary>
public sealed class CheckUnZip : AssetRepeaterWidget
{
    /// <summary>In English, because nothing else would be legible.</summary>
    const string NoChineseFont =
        "This system has no Chinese font, so the game's texts show as boxes.\nInstall Noto Sans CJK and start again.";

    readonly CancellationTokenSource _quit = new();
    Action? _proceed;
    UnpackView? _view;
    float _unpacked;
    bool _isReady;

    /// <summary>Creates the first scene.</summary>
    /// <param name="proceed">Runs instead of opening the launcher, once the assets are installed.</param>
    public static void Open(Action? proceed = null) => new SceneObject("start").Add(new CheckUnZip { _proceed = proceed });

    protected override void OnWake() => _isReady = Logic.Initialize();

    protected override void OnFirstFrame()
    {
        if (_isReady && CanReadSave()) CheckUnZipAsset();
    }

    /// <summary>Checked first, because unpacking cannot repair an unreadable save.</summary>
    bool CanReadSave()
    {
        try
        {
            Database.GetDiaryData();
            return true;
        }
        catch (StoreException e)
        {
            Log.Exception(e, "The player's data");
            PlainMessage.Show(e, () => World.WantsToQuit = true);
            return false;
        }
    }

    protected override void OnFrame()
    {
        if (_view is not null) _view.Progress = Volatile.Read(ref _unpacked);
    }

    /// <summary>The next start may come soon, and unpacks into the same folder.</summary>
    protected override void OnQuit() => _quit.Cancel();

    async void CheckUnZipAsset()
    {
        try
        {
            if (!BuiltInAssets.IsInstalled) await UnZipAsset();
            AssetManager.InitDatabase();
            DiaryPersistent.Load();
            if (!Font.HasChinese) PlainMessage.Show(NoChineseFont, confirm: "OK");
            if (_proceed is null) LoadScene.Load(LoadScene.DiaryLaunch);
            else _proceed();
        }
        catch (Exception e)
        {
            Log.Exception(e, "Installing the game's assets");
            BuiltInAssets.Forget();
            PlainMessage.Show(
                StoreException.ErrorOf(e) == StoreError.DiskFull ? "磁盘空间不足，游戏资源没能装好。\n请清理一些空间，然后点确定再试一次。" : "游戏资源没能装好。\n点确定再试一次。",
                CheckUnZipAsset);
        }
    }

    async Task UnZipAsset()
    {
        _view ??= new UnpackView(Object);
        _view.Status = PreludeText.LoadingZipAsset;
        await AwaiterHelper.Yield;
        _view.Status = PreludeText.OnUnZipAsset;
        await Task.Run(() => BuiltInAssets.Unpack(done =>
        {
            _quit.Token.ThrowIfCancellationRequested();
            Volatile.Write(ref _unpacked, done);
        }));
        BuiltInAssets.MarkInstalled();
    }
}
