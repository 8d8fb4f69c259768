namespace Script.AssetManagers;

/// <summary>
/// One scene switch. A newer switch cancels the running one and its loading screen. A failure always leaves a playable scene and shows a
/// message.
/// </summary>
sealed class SceneSwitch
{
    static readonly WorldLocal<SceneSwitch?> _running = new();

    readonly string _name;
    readonly bool _isRescue;
    ILoading? _loading;

    SceneSwitch(string name, bool isRescue) => (_name, _isRescue) = (name, isRescue);

    /// <summary>Leaves the old scene before returning; the new one is built over the next frames.</summary>
    public static void Start(string name, LoadingCreator? creator, AsyncCompletedWaiter? completedWaiter, bool isRescue = false)
    {
        var next = new SceneSwitch(name, isRescue);
        next.ShowLoading(creator, completedWaiter);
        (var before, _running.Value) = (_running.Value, next);
        before?.HideLoading();
        ObjectMapReader? map = null;
        try
        {
            using var item = AssetManager.LoadResource(name.Scene());
            map = ObjectMapEncoder.OpenScene(item.Content);
        }
        catch (Exception e)
        {
            // A half-built scene can't serve as the fallback.
            next.Fail(e, isOldSceneThere: before is null);
        }
        if (map is not null) _ = next.Run(map);
    }

    /// <summary>Drops the running switch when the world ends.</summary>
    public static void Reset() => _running.Value = null;

    bool IsOver => _running.Value != this;

    async Task Run(ObjectMapReader map)
    {
        try
        {
            using (map)
            {
                var old = AssetManager.EnterScene(_name);
                if (!await ObjectMapEncoder.DeserializeScene(map, old, () => IsOver)) return;
                AssetManager.IsSceneBuilt = true;
            }
            if (_loading is not null) await _loading.OnCompleted();
            if (IsOver) return;
            _running.Value = null;
            AssetManager.AfterSceneLoaded();
        }
        catch (Exception e)
        {
            if (IsOver) Log.Exception(e, $"The scene \"{_name}\", which was left already");
            else Fail(e, isOldSceneThere: false);
        }
    }

    /// <summary>Creates the loading screen. If that fails, the switch continues without it.</summary>
    void ShowLoading(LoadingCreator? creator, AsyncCompletedWaiter? completedWaiter)
    {
        try
        {
            _loading = creator?.Invoke(completedWaiter);
            _loading?.Display();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"The loading screen of \"{_name}\"");
            HideLoading();
        }
    }

    void HideLoading()
    {
        (_loading as Component).Live()?.Object.Destroy();
        _loading = null;
    }

    void Fail(Exception e, bool isOldSceneThere)
    {
        Log.Exception(e, $"The scene \"{_name}\" can't be opened");
        HideLoading();
        _running.Value = null;
        var world = World.Current;
        string advice = BuiltInAssets.RepairAfter(e) ? "重新打开游戏，它会自动修好。" : PlainMessage.AdviceFor(e);
        if (_isRescue || _name == AssetManager.SafeScene) PlainMessage.Show($"游戏走不下去了。\n{advice}", () => world.WantsToQuit = true);
        // First the app that led here goes back to the previous screen, which an open box would prevent.
        else if (isOldSceneThere) FrameDispatcher.Post(() => PlainMessage.Show($"这个画面打不开。\n{advice}"));
        else
        {
            PlainMessage.Show($"这个画面打不开，已为你返回。\n{advice}");
            Start(AssetManager.SafeScene, null, null, isRescue: true);
            // The login screen is useless to a player who is still logged in.
            Gate.Close();
        }
    }
}
