using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Game;

/// <summary>Loads pictures, views and effects behind the loading screen, so that no frame of the battle waits for one.</summary>
static class BattlePreloader
{
    public static async CoroutineTask Run(CardBattleManager manager, Agent agent)
    {
        foreach (int skinId in Skins(agent.InitData))
        {
            var skin = manager.CardSkinCfgs[skinId];
            skin.Icon.LoadSprite(manager.AssetRoot);
            skin.BoardIcon.LoadSprite(manager.AssetRoot);
            await AwaiterHelper.YieldCheck;
            if (manager.IsDestroyed) return;
        }
        foreach (string name in EffectNames(manager.CardBatCfg, agent))
        {
            manager.Effects.Preload(name);
            await AwaiterHelper.YieldCheck;
            if (manager.IsDestroyed) return;
        }
        for (int i = 0; i < Board.FighterFieldNum; i++)
        {
            manager.CardBoadList.Preloading();
            manager.CardHandsList.Preloading();
        }
        manager.CrystalBreak.Preloading();
    }

    static HashSet<int> Skins(BattleInitData setup) =>
    [
        .. setup.Fighters.SelectMany(fighter => fighter.Hands.Concat(fighter.Decks)),
        .. setup.Fields.Select(field => field.SkinId).Where(skinId => skinId != 0),
        .. setup.Compensation,
    ];

    static IEnumerable<string> EffectNames(CardBattleCfg cfg, Agent agent)
    {
        var tables = agent.Host.Tables;
        var skills = Skins(agent.InitData).Select(skinId => tables.Skills[tables.Skins[skinId].CardId]!);
        SkillEffect[] effects =
        [
            cfg.AdmissionEffect, cfg.BeAttackEffect, cfg.DieEffect,
            .. skills.SelectMany(skill => (SkillEffect[])[skill.ReleaseEffect, skill.ApplySkillEffect]),
        ];
        return effects.Select(effect => effect.PrefabName).Where(name => name != "").Distinct();
    }
}
