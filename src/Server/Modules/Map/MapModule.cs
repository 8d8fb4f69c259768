using NetMsg.Map;

namespace Kelvarin.Server;

sealed class MapModule : Module
{
    /// <summary>The client needs exactly three fighter slots to open the map; 0 is an empty slot.</summary>
    public GetMapInfoP Get(Player _, GetMapInfoQ __) => new(new(0, 0, 0, 0, [0, 0, 0], []));
}
