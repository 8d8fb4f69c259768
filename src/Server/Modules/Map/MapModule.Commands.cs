using NetMsg.Map;

namespace Kelvarin.Server;

// A map that is open shows these changes when it is next opened.
sealed partial class MapModule
{
    [Command("puts a dragon into a fighter slot, or empties the slot with 0")]
    public void Fighter(Player player, FighterPos slot, int dragonId)
    {
        player.Get<PlayerMap>().Fighters[(int)slot] = dragonId;
        player.Push(Get(player, new()));
    }

    [Command("lets a trip on the map end after a number of seconds")]
    public void Arrive(Player player, int seconds)
    {
        var map = player.Get<PlayerMap>();
        if (map.TripTarget == 0) throw new ArgumentException("the player isn't travelling");
        map.TripEnd = World.Now + seconds;
        player.Push(Get(player, new()));
    }

    [Command("marks the monsters of the daily quest as beaten")]
    public void Quest(Player player)
    {
        var quest = GetQuest(player);
        foreach (int monster in quest.Dragons) quest.MarkBeaten(monster);
        player.Push(GetQuest(player, new()));
    }
}
