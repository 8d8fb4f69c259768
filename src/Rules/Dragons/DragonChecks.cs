using NetMsg.Hatch;

namespace Kelvarin.Rules;

sealed class DragonChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (dragons, breed, fight, mails) =
            (tables.Get<DragonCfgs>(), tables.Get<DragonBreedCfg>(), tables.Get<FightCfg>(), tables.Get<MailableCardCfgs>());
        var (levels, equips) = (tables.Get<DragonExpCfgs>(), tables.Get<EquipCfgs>());
        var skins = mails.Mailables.Values.Where(card => card.Type == MailableCardType.Skin).Select(card => card.CfgId).ToHashSet();
        foreach (var dragon in dragons.Table)
        {
            faults.Require(breed._dict.ContainsKey(new(dragon.Model)), breed, $"_dict lacks a place for the model {dragon.Model}");
            faults.Require(fight._posInfo.ContainsKey(new(dragon.Model)), fight, $"_posInfo lacks a place for the model {dragon.Model}");
            faults.Require(dragon.EvoId == 0 || dragons[dragon.EvoId] is not null && dragon.EvoLv <= levels.Length, dragon,
                $"{dragon.Name} can't become dragon {dragon.EvoId} at level {dragon.EvoLv}");
            faults.Require(equips._table.Any(piece => piece.IsDragonBall && piece.ElementType == dragon.AttrType), equips,
                $"there is no dragon ball of the element {dragon.AttrType} for a fusion to give");
            faults.Require(dragon.MergeLv <= breed.FuseLvlLimit, dragon,
                $"{dragon.Name} is offered for a fusion at level {breed.FuseLvlLimit}, so its MergeLv can't be higher");
            faults.Require(dragon.Cards.Length > 0, dragon, $"{dragon.Name} has no card to give");
            foreach (var card in dragon.Cards)
                faults.Require(skins.Contains(card.SkinId), card,
                    $"skin {card.SkinId} is not in MailableCardCfgs: the dragon can't give it");
        }
        foreach (var level in levels.Table)
            faults.Require(level.NeedExp > 0, level, $"level {level.Level} needs some experience");
        faults.Require(breed.EvolutionLvlLimit <= equips.FullLevel, breed,
            $"EvolutionLvlLimit is a level of equipment, which ends at {equips.FullLevel}");
        faults.Require(breed.FuseLvlLimit <= levels.Length, breed, $"FuseLvlLimit is above the highest dragon level, {levels.Length}");
        faults.Require(tables.Get<EquipCostCfgs>().Length >= equips.FullLevel, tables.Get<EquipCostCfgs>(),
            $"there must be a row for each level up to {equips.FullLevel}");
        foreach (var piece in equips._table)
            faults.Require(piece.Defense >= 1, piece, $"{piece.Name} needs a Defense of 1 or more");
    }
}

sealed class EggChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (eggs, hatch) = (tables.Get<EggCfgs>(), tables.Get<HatchCfg>());
        for (int id = 1; id <= eggs.Length; id++)
        {
            var egg = eggs[id]!;
            faults.Require(egg.EggType == EggType.Undefined == (id == EggCfgs.UndefinedCfgId), egg,
                "row 1, and only that, is the egg that nobody has identified");
            faults.Require(id == EggCfgs.UndefinedCfgId || tables.Get<DragonCfgs>()[egg.DragonId] is not null,
                egg, $"there is no dragon {egg.DragonId} to hatch");
        }
        var steps = hatch._smashCountInfo;
        faults.Require(steps.Length > 0 && steps[^1].GrowpExp == 0
            && steps.Zip(steps.Skip(1)).All(pair => pair.First.GrowpExp > pair.Second.GrowpExp),
            hatch, "_smashCountInfo must go down from the highest GrowpExp to 0");
    }
}
