using NetMsg.Map;

namespace Kelvarin.Game.Fight;

/// <summary>What the character of one of the three fighters does for the dragon in the centre.</summary>
public sealed class FightSkill(FightManager manager, CharacterCfg cfg, FightActor actor, CharacterFighterPos characterFighterPos, FighterPos fighterPos)
{
    /// <summary>Stands for "each receiver itself" in <see cref="AddExpToDragon"/>.</summary>
    const int EachReceiver = -1;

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
        var reward = manager.Reward;
        switch (cfg.ApplyType)
        {
            case CharacterApplyType.GoldGain:
                reward.Gold += cfg.GetShare(manager.MonsterCfg.Reward.Gold);
                break;
            case CharacterApplyType.ExpGain:
                AddExpToDragon(reward, _ => cfg.GetShare(reward.Exp), Receivers, EachReceiver);
                break;
            case CharacterApplyType.RewardGain:
                reward.AddExtraRewardNumber(cfg.Parameters[0]);
                break;
            case CharacterApplyType.Attack:
                actor.ModifyAttack(cfg.GetShare(actor.BaseAttack));
                break;
            case CharacterApplyType.FightTime:
                manager.ModifyCoolDown(cfg.Parameters[0]);
                break;
            case CharacterApplyType.ExpGainBaseCurr:
                AddExpToDragon(reward, GetLevelShare, Receivers, Fighters[(int)fighterPos]);
                break;
        }
    }

    /// <summary>Only a raised attack is taken back.</summary>
    public void UnApply()
    {
        if (cfg.ApplyType == CharacterApplyType.Attack) actor.ModifyAttack(-cfg.GetShare(actor.BaseAttack));
    }

    List<FighterPos> Receivers => (CharacterExpTarget)cfg.Parameters[1] switch
    {
        CharacterExpTarget.Self => [fighterPos],
        CharacterExpTarget.Other => fighterPos.GetOthers(),
        _ => [],
    };

    int GetLevelShare(int dragonId) =>
        cfg.GetShare(manager.DragonExpCfgs[Player.Current.Dragons.GetDragon(dragonId)!.Level]!.NeedExp);

    /// <param name="amountOf">The experience, computed from a dragon's id.</param>
    /// <param name="source">That dragon, or <see cref="EachReceiver"/>.</param>
    static void AddExpToDragon(FightReward reward, Func<int, int> amountOf, List<FighterPos> positions, int source)
    {
        foreach (var position in positions)
            if (Fighters[(int)position] is var dragonId and not 0) reward.AddExp(dragonId, amountOf(source == EachReceiver ? dragonId : source));
    }
}
