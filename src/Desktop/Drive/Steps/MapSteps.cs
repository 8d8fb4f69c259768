/*
 * Stands in for the random part of a map search: it charges the usual stamina, but places monsters
 * at distances that the script gives. The monsters come from the search list for the player's app
 * level, and the open map window shows them around the player's position.
 */
using System.Collections;
using System.Globalization;
using Kelvarin.Game;
using NetMsg.Map;
using Script.AOT.Jsons;

namespace Kelvarin.Desktop.Drive;

/// <summary>Replaces the luck of a search on the map.</summary>
sealed class MapSteps(Driver driver)
{
    [Step("map search METRES...", "pays for a search that finds monsters at these distances, in the order of the list")]
    public IEnumerable Search(string metres)
    {
        yield return driver.Until(IsOpen);
        var window = MapManager.Instance!;
        var (map, cfg) = (Player.Current.Map, window.MapCfg);
        var place = new LngLat(map.Info!.Longitude, map.Info.Latitude);
        // The distances are paired with these ids by index, so the list may not be longer than
        // they are.
        var monsters = cfg.GetSearchInfo(MapManager.AppLevel).SearchIds;
        Player.Current.CheckDeductStamina(cfg.SearchPrice);
        window.ShowMonsters([.. metres.Split(' ').Select((distance, i) =>
        {
            // For "50 120.5" the calls are PlaceAt(place, 0, 50) and PlaceAt(place, 70, 120.5).
            // The invariant culture reads the point alike on every system.
            var at = MapBridge.PlaceAt(place, i * 70, float.Parse(distance, CultureInfo.InvariantCulture));
            // The first leaves no reward, so that both looks are seen.
            return new TargetInfo(monsters[i], at.x, at.y, (TargetReward)(i % 4));
        })]);
    }

    static string? IsOpen() => MapManager.Instance is not null && MapBridge.MapDoneWaiter.IsCompleted ? null : "the map is not open";
}
