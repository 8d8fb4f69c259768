namespace Script.AssetManagers;

// Changing the scene. What lies at the top of the tree and is kept, or under the anchor, survives it.
partial class AssetManager
{
    /// <summary>
    /// What the last scene used. It is still seen until the scene is destroyed, and the next one finds here what both use.
    /// </summary>
    static readonly VirtualAssetRoot _leaving = new();

    static readonly List<IAssetRoot> _windows = [];

    /// <summary>The scene that is shown, or being built.</summary>
    public static string CurrentScene { get; private set; } = "";

    /// <summary>The last scene before the current one that was built completely: failed and aborted switches don't count.</summary>
    public static string PreviousScene { get; private set; } = "";

    /// <summary>False from the start of a switch until its scene stands.</summary>
    internal static bool IsSceneBuilt { get; set; }

    /// <summary>Where the player goes when a scene can't be built: "login" while there is a link to the game server.</summary>
    public static string SafeScene { get; set; } = "diarylaunch";

    /// <summary>
    /// Leaves the scene and builds another over the next frames. A newer call ends this one.
    /// </summary>
    /// <param name="creator">Makes the loading screen; none: there is none.</param>
    /// <param name="completedWaiter">Handed to the loading screen, which waits for it.</param>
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

    /// <summary>Clears what belongs to the scene that goes.</summary>
    public static void BeforeSceneUnloaded()
    {
        Release(_leaving);
        (_leaving.Requires, Anchor.Requires) = (Anchor.Requires, []);
        UIRouter.Clear();
        Notifier.Clear();
        AudioManager.Clear();
        CanvasHelper.Clear();
        FrameStack.Clear();
    }

    /// <summary>Frees what only the last scene used, and what its timers still know.</summary>
    public static void AfterSceneLoaded()
    {
        Release(_leaving);
        // One that was never shown gave nothing back when it was destroyed.
        _windows.RemoveAll(static window =>
        {
            if (window is not Destroyable { IsDestroyed: true }) return false;
            Release(window);
            return true;
        });
        TimerManager.StopOrphaned();
    }
}
