namespace Kelvarin.Game;

/// <summary>The entry point for all scene switches, <c>LoadScene.Load(LoadScene.MainScene);</c>, and the default loading screen.</summary>
public partial class LoadScene : AssetRootWidget, ILoading, IKeyLayer
{
    public const string Map = "map", Login = "login", MainScene = "mainscene", Fight = "fight",
        Breed = "breed", Duel = "duel", Pinball = "pinball",
        CardBattle = "cardbattle", BabelTower = "babeltower", Diary = "diary", DiaryLaunch = "diarylaunch",
        CheckUpdate = "checkupdate";

    const float _dissolveTime = 0.25f;

    /// <summary>
    /// So many frames of the new scene stay hidden: they compile its shaders and upload its textures, which can take a second.
    /// </summary>
    const int _hiddenFrames = 4;

    AsyncCompletedWaiter? _completedWaiter;

    /// <summary>The progress bar.</summary>
    [Stored] Image _image;

    /// <summary>The key of the previous scene.</summary>
    public static string LastScene => AssetManager.PreviousScene is "" ? "" : AssetManager.PreviousScene.Scene();

    /// <summary>Starts a switch, which continues over the next frames. Code still awaiting a reply or a sound never resumes.</summary>
    /// <param name="silent">Shows no loading screen.</param>
    /// <param name="creator">Creates a different loading screen.</param>
    /// <param name="completedWaiter">The loading screen stays until this is signalled.</param>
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

    public async Task OnCompleted()
    {
        if (_completedWaiter is not null) await _completedWaiter.While(this);
        Run(FadeOut());
    }

    /// <summary>The new scene accepts input as soon as it can be seen.</summary>
    IEnumerator<Wait> FadeOut()
    {
        for (int i = 0; i < _hiddenFrames; i++) yield return Wait.Frame;
        var group = Object.Require<CanvasGroup>();
        group.BlocksRaycasts = false;
        group.FadeTo(0, _dissolveTime).OnComplete(Object.Destroy);
    }
}
