using NetMsg.Map;

namespace Kelvarin.Rules;

/// <summary>What a won fight pays. It starts as the monster's own reward, and the fighters' characters raise it.</summary>
public sealed class FightReward
{
    public int MonsterId;
    public int Gold;

    /// <summary>The base experience, which the centre fighter gets.</summary>
    public int Exp;

    /// <summary>Further experience, by dragon.</summary>
    public List<MonsterExpRewardInfo> Exps = [];

    /// <summary>This fight's own copy, which may be changed.</summary>
    public MonsterExtraReward Extra = MonsterCfgs.NoneExtra;

    /// <param name="kind">The extra reward that the search promised. If the monster has none of this kind, there is none.</param>
    public FightReward(MonsterCfg monster, TargetReward kind)
    {
        (MonsterId, Gold, Exp) = (monster.Id, monster.Reward.Gold, monster.Reward.Exp);
        if (monster.Reward.Extras.Items.Find(extra => extra.Type == (MonsterExtraRawardType)kind) is { } extra)
            Extra = new() { Type = extra.Type, Param = extra.Param, Number = extra.Number, Weight = extra.Weight };
    }

    public void AddExtraRewardNumber(int number) => Extra.Number += number;

    /// <summary>Adds experience to the dragon's entry, which is created if there is none.</summary>
    public void AddExp(int dragonId, int exp)
    {
        int index = Exps.FindIndex(pair => pair.DragonId == dragonId);
        if (index < 0) Exps.Add(new(dragonId, exp));
        else Exps[index] = new(dragonId, Exps[index].Exp + exp);
    }

    public int GetExp(int dragonId) => Exps.Find(pair => pair.DragonId == dragonId).Exp;

    /// <summary>Adds what a fighter's character brings to the reward; nothing if the character acts on the fight itself.</summary>
    /// <param name="pos">The place of the character's dragon.</param>
    /// <param name="fighters">Dragon ids by <see cref="FighterPos"/>; 0 is an empty slot.</param>
    /// <param name="needExp">The experience that the character's dragon needs for its next level.</param>
    public void Apply(CharacterCfg character, FighterPos pos, MonsterCfg monster, IReadOnlyList<int> fighters, int needExp)
    {
        switch (character.ApplyType)
        {
            case CharacterApplyType.GoldGain: Gold += character.GetShare(monster.Reward.Gold); break;
            case CharacterApplyType.RewardGain: AddExtraRewardNumber(character.Parameters[0]); break;
            case CharacterApplyType.ExpGain: AddShare(Exp); break;
            case CharacterApplyType.ExpGainBaseCurr: AddShare(needExp); break;
        }

        void AddShare(int amount)
        {
            FighterPos[] slots = (CharacterExpTarget)character.Parameters[1] switch
            {
                CharacterExpTarget.Self => [pos],
                CharacterExpTarget.Other => [.. pos.GetOthers()],
                _ => [],
            };
            foreach (var slot in slots)
                if (fighters[(int)slot] is var dragonId and not 0) AddExp(dragonId, character.GetShare(amount));
        }
    }
}
