namespace Kelvarin.Game;

public sealed class Map : ServerModule
{
    /// <summary>The dragons that fight: left, centre, right; 0 for none.</summary>
    public IReadOnlyList<int> Fighters { get; } = [];

    /// <summary>Loads what the map needs to know, once.</summary>
    public async CoroutineTask CheckSynchronized() { }
}

public static class MapBridge
{
    static AsyncCompletedWaiter? _mapDoneWaiter;

    /// <summary>Signalled by the map scene when its page is ready.</summary>
    public static AsyncCompletedWaiter MapDoneWaiter => _mapDoneWaiter ??= new(1);
}
