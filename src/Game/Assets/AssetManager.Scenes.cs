namespace Script.AssetManagers;

// Scene switching. Persistent objects and the anchor's children survive a switch.
partial class AssetManager
{
    /// <summary>
    /// The previous scene's assets. They stay until that scene is destroyed, so that the next scene can reuse the shared ones.
    /// </summary>
    static readonly WorldLocal<VirtualAssetRoot> _leaving = new(() => new());

    static readonly WorldLocal<List<IAssetRoot>> _windows = new(() => []);

    /// <summary>The scene that is shown or being built.</summary>
    public static string CurrentScene { get => _currentScene.Value; private set => _currentScene.Value = value; }
    static readonly WorldLocal<string> _currentScene = new(() => "");

    /// <summary>The last scene before the current one that was built completely: failed and aborted switches don't count.</summary>
    public static string PreviousScene { get => _previousScene.Value; private set => _previousScene.Value = value; }
    static readonly WorldLocal<string> _previousScene = new(() => "");

    /// <summary>False from the start of a switch until its scene is completely built.</summary>
    internal static bool IsSceneBuilt { get => _isSceneBuilt.Value; set => _isSceneBuilt.Value = value; }
    static readonly WorldLocal<bool> _isSceneBuilt = new();

    /// <summary>The fallback when a scene can't be built; "login" while connected to the game server.</summary>
    public static string SafeScene { get => _safeScene.Value; set => _safeScene.Value = value; }
    static readonly WorldLocal<string> _safeScene = new(() => "diarylaunch");

    /// <summary>Leaves the scene and builds another over the next frames. A newer call cancels this one.</summary>
    /// <param name="creator">Creates the loading screen; null for none.</param>
    /// <param name="completedWaiter">Passed to the loading screen, which waits for it.</param>
    public static void RequireScene(string name, LoadingCreator? creator = null, AsyncCompletedWaiter? completedWaiter = null) =>
        SceneSwitch.Start(name, creator, completedWaiter);

    /// <summary>Makes an empty scene the active one and returns the old one, which is destroyed in the next frame.</summary>
    internal static Scene EnterScene(string name)
    {
        var scenes = World.Current.Scenes;
        var old = scenes.Active;
        scenes.Activate(scenes.Create(name));
        scenes.Unload(old);
        if (IsSceneBuilt) PreviousScene = CurrentScene;
        (CurrentScene, IsSceneBuilt) = (name, false);
        BeforeSceneUnloaded();
        return old;
    }

    /// <summary>Clears the state that belongs to the scene being left.</summary>
    public static void BeforeSceneUnloaded()
    {
        Release(_leaving.Value);
        (_leaving.Value.Requires, Anchor.Requires) = (Anchor.Requires, []);
        UIRouter.Clear();
        Notifier.Clear();
        AudioManager.Clear();
        CanvasHelper.Clear();
        FrameStack.Clear();
    }

    /// <summary>Unloads the assets that only the previous scene used, and stops its timers.</summary>
    public static void AfterSceneLoaded()
    {
        Release(_leaving.Value);
        // A window that never woke gets no destroy hook, so it hasn't released its assets.
        _windows.Value.RemoveAll(static window =>
        {
            if (window is not Destroyable { IsDestroyed: true }) return false;
            Release(window);
            return true;
        });
        TimerManager.StopOrphaned();
    }
}
