namespace Kelvarin.Game;

/// <summary>Stands for an app that is a whole scene: showing it changes the scene.</summary>
public abstract class SceneWindow : AppWindow
{
    /// <summary>The player is busy there.</summary>
    public override bool IsIdle => false;

    protected abstract string Scene { get; }

    protected override Button? BackButton => null;

    internal bool HasScene => AssetManager.GetResourceUpdateTime(Scene.Scene()) > 0;

    public override void OnRefresh(App app)
    {
        Load();
        // It can't be built, which the player was told: what he saw before comes back.
        if (AssetManager.CurrentScene != Scene) FrameStack.Backrack();
    }

    protected virtual void Load() => LoadScene.Load(Scene);
}
