namespace Kelvarin.Rules;

sealed class ParallelWorldChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (stars, world, folders) = (tables.Get<PopStarCfg>(), tables.Get<ParallelWorldCfg>(), tables.Get<PrisonFolderCfgs>());
        faults.Require(world.Themes.Length == world.ThemeDescs.Length, world, "each of Themes needs its text in ThemeDescs");
        faults.Require(world.CubeDescs.Length == 5, world, "CubeDescs needs a text for each of the five states");
        faults.Require(stars.ComboEffects is [{ ComboCount: <= 2 }, ..]
            && stars.ComboEffects.Zip(stars.ComboEffects.Skip(1)).All(pair => pair.First.ComboCount < pair.Second.ComboCount),
            stars, "ComboEffects must begin with 2 stars and rise");
        foreach (var effect in stars.ComboEffects)
            faults.Require(effect.StarDeParticles.Length == stars.StarIcons.Length, effect,
                $"StarDeParticles needs one for each of the {stars.StarIcons.Length} colours");
        faults.Require(folders.Length <= 31, folders, "there can be at most 31 folders");
        foreach (var folder in folders.Table)
            faults.Require(folder.Unlock || folder.Password != "", folder, $"{folder.Name} can never be opened: give it a Password");
    }
}
