using NetMsg.Map;

namespace Kelvarin.Server;

sealed partial class PlayerMap
{
    /// <summary>Dragon ids by <see cref="FighterPos"/>; 0 is an empty slot. The client needs exactly three.</summary>
    [Stored] public List<int> Fighters = [0, 0, 0];
}

sealed class MapModule : Module
{
    public GetMapInfoP Get(Player player, GetMapInfoQ _) => new(new(0, 0, 0, 0, [.. player.Get<PlayerMap>().Fighters], []));

    [Command("puts a dragon into a fighter slot, or empties the slot with 0")]
    public void Fighter(Player player, FighterPos slot, int dragonId)
    {
        player.Get<PlayerMap>().Fighters[(int)slot] = dragonId;
        player.Push(Get(player, new()));
    }
}
