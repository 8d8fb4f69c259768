namespace Kelvarin.Game;

/// <summary>
/// The base of the two listener interfaces. Any component that implements one is registered from its wake until it is destroyed,
/// visible or not. Other classes register themselves.
/// </summary>
public interface IListener : ISubscriber
{
    void ISubscriber.Subscribe()
    {
        if (this is IMessageListener messages) UIRouter.Register(messages);
        if (this is INotifierEventListener events) Notifier.Register(events);
    }

    void ISubscriber.Unsubscribe()
    {
        if (this is IMessageListener messages) UIRouter.UnRegister(messages);
        if (this is INotifierEventListener events) Notifier.UnRegister(events);
    }
}
