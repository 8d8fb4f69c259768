using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Game;

/// <summary>
/// Loads a battle's cards and effects behind the loading screen and draws each once, under the backdrop: textures and glyphs are
/// created when they are first drawn, which would stall the fight.
/// </summary>
public sealed partial class BattlePreloader : AssetNodeWidget
{
    [Stored] Image _picture, _boardPicture;

    /// <summary>In the fonts of the skill caption.</summary>
    [Stored] Label _title, _text;

    public async CoroutineTask Run(CardBattleManager manager, Agent agent)
    {
        Object.IsActive = true;
        var tables = agent.Host.Tables;
        foreach (int skinId in Skins(agent.InitData))
        {
            var skin = tables.Skins[skinId];
            _picture.Sprite = skin.Icon.LoadSprite(AssetRoot);
            _boardPicture.Sprite = skin.BoardIcon.LoadSprite(AssetRoot);
            _title.Text = tables.CardOfSkin(skinId).Name;
            _text.Text = tables.Skills[skin.CardId]!.Describe;
            await this.Delay(0);
        }
        foreach (string name in EffectNames(manager.CardBatCfg, agent))
        {
            var effect = manager.Effects.GetEffect(name);
            foreach (string sound in effect.Sounds) sound.LoadAudioClip(AssetRoot);
            effect.Object.SetParent(Object);
            foreach (var element in Enum.GetValues<CardProperty>())
            {
                effect.Show(element);
                await this.Delay(0);
            }
            manager.Effects.RecycleEffect(effect);
        }
        for (int i = 0; i < Board.FighterFieldNum; i++)
        {
            manager.CardBoadList.Preloading();
            manager.CardHandsList.Preloading();
        }
        manager.CrystalBreak.Preloading();
        Object.IsActive = false;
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
