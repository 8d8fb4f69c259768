namespace Kelvarin.Rules;

sealed class PinballChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (music, bosses, skills, table, foods) = (tables.Get<MusicCfgs>(), tables.Get<PinballBossCfgs>(),
            tables.Get<PinballSkillCfgs>(), tables.Get<PinballManagerCfg>(), tables.Get<FoodCfgs>());
        faults.Require(music.Length < 32, music, "there can be at most 31 tracks");
        faults.Require(music._unlockByLevel is [{ Count: > 0 }, ..], music, "_unlockByLevel must begin with the tracks of a new player");
        foreach (int id in music._unlockByLevel.SelectMany(ids => ids))
            faults.Require(music[id] is not null, music, $"_unlockByLevel: there is no track {id}");
        foreach (var track in music.Table) faults.Require(bosses[track.BoosId] is not null, track, $"there is no boss {track.BoosId}");
        foreach (var boss in bosses.Table) faults.Require(skills[boss.SkillId] is not null, boss, $"there is no skill {boss.SkillId}");
        foreach (var goods in tables.Get<PinballShopCfgs>().Table)
            faults.Require(foods[goods.FoodId] is not null, goods, $"there is no food {goods.FoodId}");
        foreach (var candy in table.CandyInfos)
            faults.Require(foods[candy.CandyId] is { Model: not "" }, candy, $"there is no food {candy.CandyId} with a model");
        faults.Require(table.CandyInfos.Length >= table.CandyNumber && table.CandyPoints.Length >= table.CandyNumber,
            table, $"{table.CandyNumber} candies need as many CandyInfos and CandyPoints");
        faults.Require(table.AppLvlLimits is [_, ..] && table.AppLvlLimits.Min() > 0, table, "AppLvlLimits: a round needs a ball");
    }
}
