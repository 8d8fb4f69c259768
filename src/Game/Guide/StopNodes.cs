namespace Kelvarin.Game;

/// <summary>A node that ends a guide.</summary>
public abstract partial class GuideStopNode : IGuideNode
{
    /// <summary>Leaves the guide's flag unset, so that it runs again when it is next asked for.</summary>
    [Stored] public bool DoNotUpdate;

    /// <summary>Keeps <see cref="GuideManager.IsGuiding"/> set until a later guide begins or the home page opens again.</summary>
    [Stored] public bool KeepGuiding;

    public abstract void ExecuteGuide(IGuideTree tree);
}

/// <summary>Ends the guide and starts the next one that is queued.</summary>
public sealed partial class GuideOver : GuideStopNode
{
    public override void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Ends the guide and switches the scene.</summary>
public sealed partial class RunScene : GuideStopNode
{
    [Stored, Scene] public string SceneName = "";

    public override void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Ends the guide and opens the app of the guide's dragon.</summary>
public sealed partial class OpenDragon : GuideStopNode
{
    public override void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}
