using NetMsg.Map;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>What a search of the map finds: different monsters at random places around the player.</summary>
public static class MapSearch
{
    /// <summary>Monsters are placed at least so many metres from each other and from the player, if some tries find such a place.</summary>
    const double Spacing = 55;
    const int PlacingTries = 24;

    public static List<TargetInfo> Around(LngLat origin, MapCfg.LvlSearchInfo search, MonsterCfgs monsters, RandomSource random)
    {
        List<int> ids = [.. search.SearchIds];
        ids.Shuffle();
        List<LngLat> taken = [origin];
        return [.. ids.Take(search.SearchNums).Select(id => Place(monsters[id]!, search, taken, random))];
    }

    /// <param name="taken">The player's place, and then those of the monsters; the new one is added.</param>
    static TargetInfo Place(MonsterCfg monster, MapCfg.LvlSearchInfo search, List<LngLat> taken, RandomSource random)
    {
        var reward = monster.Reward.Extras.RandomOne(random.Next);
        float range = search.Ranges.RandomOne(random.Next).Item;
        var (best, widest) = (taken[0], -1.0);
        for (int i = 0; i < PlacingTries && widest < Spacing; i++)
        {
            var place = MapBridge.RandomLatLng(taken[0], range, random);
            double gap = taken.Min(other => MapDistance.Between(place, other));
            if (gap > widest) (best, widest) = (place, gap);
        }
        taken.Add(best);
        return new(monster.Id, best.x, best.y, (TargetReward)reward.Type);
    }
}
