namespace Kelvarin.Game;

/// <summary>
/// The base of every screen element. One that listens to messages or events is registered from its wake to its end, hidden or not.
/// </summary>
public partial class Widget : AssetNodeWidget
{
    /// <summary>It and everything above it is active.</summary>
    public bool IsVisible => Object.IsActiveInTree;

    public virtual void Show() => Object.IsActive = true;
    public virtual void Hide() => Object.IsActive = false;

    protected override void OnWake()
    {
        if (this is IMessageListener messages) UIRouter.Register(messages);
        if (this is INotifierEventListener events) Notifier.Register(events);
    }

    protected override void OnDestroy()
    {
        if (this is IMessageListener messages) UIRouter.UnRegister(messages);
        if (this is INotifierEventListener events) Notifier.UnRegister(events);
    }
}
