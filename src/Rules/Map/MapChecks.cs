/*
 * Checks that the map's searches, quest rewards and monsters refer to rows that exist, and that
 * the weighted lists can yield a result. Check takes the map's own settings first, then goes
 * through the monsters, whose models need a place in FightCfg and whose extra rewards may point to
 * foods or eggs.
 */
using NetMsg.Map;

namespace Kelvarin.Rules;

sealed class MapChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (map, monsters, foods, fight) =
            (tables.Get<MapCfg>(), tables.Get<MonsterCfgs>(), tables.Get<FoodCfgs>(), tables.Get<FightCfg>());
        faults.Require(monsters[map.GuideMonsterId] is not null, map, $"there is no monster {map.GuideMonsterId} for the guide");
        foreach (var search in map._searchInfos)
        {
            // Repeated ids count once: 5, 5, 7 offers two monsters, so a SearchNums of 3 is
            // reported.
            faults.Require(search.SearchNums <= search.SearchIds.Distinct().Count(), search,
                $"a search finds {search.SearchNums} different monsters, but SearchIds has {search.SearchIds.Distinct().Count()}");
            faults.Require(search.SearchIds.Distinct().Count() >= QuestInfo.Size, search, "SearchIds is too short for a daily quest");
            // An empty list sums to 0 and is reported as well.
            faults.Require(search.Ranges.Items.Sum(range => range.Weight) > 0, search, "Ranges needs a distance with a weight");
            foreach (int id in search.SearchIds) faults.Require(monsters[id] is not null, search, $"there is no monster {id}");
            faults.Require(!search.SearchIds.Contains(map.GuideMonsterId), search, "the guide's monster can't be found by a search");
        }
        foreach (var reward in map.QuestRwds)
            faults.Require(foods[reward.FoodCfgId] is not null, map, $"QuestRwds: there is no food {reward.FoodCfgId}");
        foreach (var monster in monsters.Table)
        {
            // FightCfg looks the model up with the same kind of key, and its indexer throws if the
            // key is missing.
            faults.Require(fight._posInfo.ContainsKey(new(monster.Model)), fight, $"_posInfo lacks a place for the model {monster.Model}");
            faults.Require(monster.Reward.Extras.Items.Sum(extra => extra.Weight) > 0, monster,
                "Extras needs an entry with a weight, even if it is None");
            foreach (var extra in monster.Reward.Extras.Items)
            {
                // Param is looked up as an id only for food and eggs; other types pass without a
                // lookup.
                bool exists = extra.Type switch
                {
                    MonsterExtraRawardType.Food => foods[extra.Param] is not null,
                    MonsterExtraRawardType.Egg => tables.Get<EggCfgs>()[extra.Param] is not null,
                    _ => true,
                };
                faults.Require(exists, extra, $"there is no {extra.Type} {extra.Param}");
            }
        }
    }
}
