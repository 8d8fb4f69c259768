using NetMsg.Map;

namespace Kelvarin.Game;

public sealed class Map : ServerModule
{
    /// <summary>Null until <see cref="CheckSynchronized"/> has completed.</summary>
    public MapInfo? Info { get; private set; }

    public override void Dispatch(IUnPackable msg)
    {
        if (msg is GetMapInfoP map) Info = map.Info;
    }

    /// <summary>Loads the map's state, once.</summary>
    public async CoroutineTask CheckSynchronized()
    {
        if (Info is null) await Gate.SendAsync(new GetMapInfoQ());
    }

    /// <summary>Returns the live list of the fighters' dragon ids, by <see cref="FighterPos"/>; 0 is an empty slot.</summary>
    public async CoroutineTask<List<int>> GetMapFightersAsync()
    {
        await CheckSynchronized();
        return Info!.Fighters;
    }
}

public static class MapBridge
{
    static AsyncCompletedWaiter? _mapDoneWaiter;

    /// <summary>Signalled by the map scene when its page is ready.</summary>
    public static AsyncCompletedWaiter MapDoneWaiter => _mapDoneWaiter ??= new(1);
}
