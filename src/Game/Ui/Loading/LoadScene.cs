namespace Kelvarin.Game;

/// <summary>
/// Every change of scene goes through here: <c>LoadScene.Load(LoadScene.MainScene);</c> It is also the usual loading screen.
/// </summary>
public partial class LoadScene : AssetRootWidget, ILoading
{
    public const string Map = "map", Login = "login", MainScene = "mainscene", Fight = "fight",
        Breed = "breed", Duel = "duel", Pinball = "pinball",
        CardBattle = "cardbattle", BabelTower = "babeltower", Diary = "diary", DiaryLaunch = "diarylaunch",
        CheckUpdate = "checkupdate";

    const float _dissolveTime = 0.25f;

    AsyncCompletedWaiter? _completedWaiter;

    /// <summary>Filled as far as the new scene is there.</summary>
    [Stored] Image _image;

    /// <summary>The key of the scene that the last change has left.</summary>
    public static string LastScene => AssetManager.PreviousScene is "" ? "" : AssetManager.PreviousScene.Scene();

    /// <summary>
    /// Begins the change; it goes on over the next frames. Whoever still waits for a reply or a sound then never goes on.
    /// </summary>
    /// <param name="silent">Without a loading screen.</param>
    /// <param name="creator">Makes another loading screen than this one.</param>
    /// <param name="completedWaiter">The loading screen stays until it is signalled.</param>
    public static void Load(
        string sceneName,
        bool silent = false,
        LoadingCreator? creator = null,
        AsyncCompletedWaiter? completedWaiter = null)
    {
        if (silent) sceneName.LoadScene();
        else sceneName.LoadScene(creator ?? DefaultCreator, completedWaiter);
    }

    public static LoadScene DefaultCreator(AsyncCompletedWaiter? completedWaiter)
    {
        var screen = Helper.getAssetRoot<LoadScene>();
        screen._completedWaiter = completedWaiter;
        screen.World.Scenes.MakePersistent(screen.Object);
        return screen;
    }

    public void Display() => Object.IsActive = true;

    protected override void OnFrame() => _image.FillAmount = ObjectMapEncoder.LoadProcess;

    /// <summary>The new scene can be touched at once, while the picture over it dissolves.</summary>
    public async Task OnCompleted()
    {
        if (_completedWaiter is not null) await _completedWaiter;
        var group = Object.Require<CanvasGroup>();
        group.BlocksRaycasts = false;
        group.FadeTo(0, _dissolveTime).OnComplete(Object.Destroy);
    }
}
