using NetMsg.Map;

namespace Kelvarin.Game.Fight;

/// <summary>What the character of one of the three fighters does for the dragon in the centre.</summary>
public sealed class FightSkill(
    FightManager manager, CharacterCfg cfg, FightActor actor, CharacterFighterPos characterFighterPos, FighterPos fighterPos)
{
    public bool CheckEnter => cfg.CheckTime.Contains(CharacterCheckTime.Enter);
    public bool CheckHpChange => cfg.CheckTime.Contains(CharacterCheckTime.HpChange);
    public bool CheckEnd => cfg.CheckTime.Contains(CharacterCheckTime.End);

    public bool ApplyCheck
    {
        get
        {
            foreach (var condition in cfg.Conditions)
                if (!CheckCondition(condition)) return false;
            return true;
        }
    }

    static List<int> Fighters => Player.Current.Map.Info!.Fighters;

    int NeedExp => manager.DragonExpCfgs[Player.Current.Map.GetFighter((int)fighterPos)!.Level]!.NeedExp;

    public bool CheckCondition(CharacterApplyCondition condition) => condition switch
    {
        CharacterApplyCondition.NoSupport => Fighters[(int)FighterPos.Left] == 0 && Fighters[(int)FighterPos.Right] == 0,
        CharacterApplyCondition.InBrunt => characterFighterPos == CharacterFighterPos.Brunt,
        CharacterApplyCondition.InSupport => characterFighterPos == CharacterFighterPos.Support,
        CharacterApplyCondition.HPBelow => (double)actor.Hp / actor.HpMax <= cfg.Parameters[1] / 100.0,
        CharacterApplyCondition.HPEql => actor.Hp * 100 == cfg.Parameters[1] * actor.HpMax,
        _ => true,
    };

    public void ApplySkill()
    {
        if (cfg.ApplyType == CharacterApplyType.Attack) actor.ModifyAttack(cfg.GetShare(actor.BaseAttack));
        else if (cfg.ApplyType == CharacterApplyType.FightTime) manager.ModifyCoolDown(cfg.Parameters[0]);
        else manager.Reward.Apply(cfg, fighterPos, manager.MonsterCfg, Fighters, NeedExp);
    }

    /// <summary>Only a raised attack is taken back.</summary>
    public void UnApply()
    {
        if (cfg.ApplyType == CharacterApplyType.Attack) actor.ModifyAttack(-cfg.GetShare(actor.BaseAttack));
    }
}
