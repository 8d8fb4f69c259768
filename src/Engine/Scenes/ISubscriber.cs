namespace Kelvarin.Engine;

/// <summary>
/// A component that is subscribed to something from just before its wake hook until just after its destroy hook. The engine makes
/// both calls, so no override can skip them.
/// </summary>
public interface ISubscriber
{
    void Subscribe();
    void Unsubscribe();
}
