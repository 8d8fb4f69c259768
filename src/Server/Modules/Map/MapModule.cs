using NetMsg.Map;

namespace Kelvarin.Server;

sealed class MapModule : Module
{
    /// <summary>The map opens only with three places for fighters; 0 leaves one empty.</summary>
    public GetMapInfoP Get(Player _, GetMapInfoQ __) => new(new(0, 0, 0, 0, [0, 0, 0], []));
}
