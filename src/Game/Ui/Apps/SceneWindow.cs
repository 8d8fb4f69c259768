namespace Kelvarin.Game;

/// <summary>The window of an app that is a whole scene; showing it switches to that scene.</summary>
public abstract class SceneWindow : AppWindow
{
    /// <summary>The player counts as busy in that scene.</summary>
    public override bool IsIdle => false;

    protected abstract string Scene { get; }

    protected override Button? BackButton => null;

    public override void OnRefresh(App app)
    {
        Load();
        // The scene couldn't be built and the player has been told, maybe by a message box: return to the previous screen.
        if (AssetManager.CurrentScene != Scene) FrameStack.Close(this);
    }

    protected virtual void Load() => LoadScene.Load(Scene);
}
