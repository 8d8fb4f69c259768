/*
 * Compares values that depend on an app's level with the top level that the app store table gives
 * for that app. Check fetches the tables and passes each value to one of two local functions:
 * Lengths for lists with an entry per level, Reachable for single level requirements. Both get
 * their limit from Top, and both report to the same TableProblems.
 */
using NetMsg.App;

namespace Kelvarin.Rules;

/// <summary>Values that go by the level of an app exist for every level that the app store sells.</summary>
sealed class LevelChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var store = tables.Get<AppStoreCfgs>();
        var (eggs, music, duel, map) = (tables.Get<EggCfgs>(), tables.Get<MusicCfgs>(), tables.Get<DuelCfg>(), tables.Get<MapCfg>());
        Lengths(AppType.Map, map, ("_searchInfos", map._searchInfos.Count), ("QuestRwds", map.QuestRwds.Length));
        Lengths(AppType.Egg, eggs, ("_eggNumLimit", eggs._eggNumLimit.Length), ("_dragonNumLimit", eggs._dragonNumLimit.Length));
        // Each egg has its own price list, so the lists are checked row by row and a problem
        // points at the egg instead of the table.
        foreach (var egg in eggs.Table) Lengths(AppType.Egg, egg, ("_sellGold", egg._sellGold.Length));
        Lengths(AppType.Chat, tables.Get<ChatCfg>(), ("LvlLimts", tables.Get<ChatCfg>().LvlLimts.Count));
        Lengths(AppType.Breed, tables.Get<EquipCfgs>(), ("_capacitys", tables.Get<EquipCfgs>()._capacitys.Length));
        Lengths(AppType.Duel, tables.Get<CardBattleCfg>(), ("_systemLvlReward", tables.Get<CardBattleCfg>()._systemLvlReward.Length));
        Lengths(AppType.Music, music, ("_unlockByLevel", music._unlockByLevel.Count));
        Lengths(AppType.Music, tables.Get<PinballManagerCfg>(), ("AppLvlLimits", tables.Get<PinballManagerCfg>().AppLvlLimits.Count));
        Lengths(AppType.ParallelWorld, tables.Get<ParallelWorldCfg>(),
            ("_levelLimits", tables.Get<ParallelWorldCfg>()._levelLimits.Length));
        Lengths(AppType.Hatch, tables.Get<HatchCfg>(), ("_speedUpCost", tables.Get<HatchCfg>()._speedUpCost.Length));

        Reachable(AppType.Duel, duel, "RankOpenLevel", duel.RankOpenLevel);
        foreach (var pool in duel.SkinPools) Reachable(AppType.Duel, pool, "LvlLimit", pool.LvlLimit);
        foreach (var wallpaper in tables.Get<WallpaperCfgs>().Table) Reachable(AppType.Wallpaper, wallpaper, "Level", wallpaper.Level);

        // The first store row with the app's number decides. An app without a row counts as having
        // one level, so its lists need one entry and a requirement of level 2 is out of reach.
        int Top(AppType app) => Array.Find(store.Table, row => row.AppCfgId == (int)app)?.TopLevel ?? 1;

        void Lengths(AppType app, object row, params ReadOnlySpan<(string Name, int Length)> lists)
        {
            // Only short lists are reported: with a top level of 5, 4 entries fail, while 5 or 6
            // pass.
            foreach (var (name, length) in lists)
                faults.Require(length >= Top(app), row,
                    $"{name} has {length} entries, but the {app} app has {Top(app)} levels: write one for each");
        }

        // The top level itself is still reachable: with a top level of 5, a requirement of 5
        // passes and 6 is reported.
        void Reachable(AppType app, object row, string name, int level) =>
            faults.Require(level <= Top(app), row, $"{name} {level} is out of reach: the {app} app ends at level {Top(app)}");
    }
}
