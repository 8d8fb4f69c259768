using NetMsg.Player;
using NetMsg.Setting;

namespace Kelvarin.Rules;

sealed class SettingChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (set, heads, frames, player) =
            (tables.Get<SetCfg>(), tables.Get<HeadCfgs>(), tables.Get<HeadFrameCfgs>(), tables.Get<PlayerCfg>());
        foreach (var head in set.UsableHeads)
        {
            faults.Require(head.HeadId > 0 && head.HeadId < heads.Length, head, $"there is no head {head.HeadId}");
            faults.Require(head is not BuyHeadCfg { MoneyType: MoneyType.DuelCoin }, head, "heads are sold for gold or diamonds");
            faults.Require(Array.Find(set.UsableHeads, other => other.HeadId == head.HeadId) == head,
                head, $"head {head.HeadId} stands twice: take one away");
            faults.Require(head.GainType == HeadGainType.Buy == head is BuyHeadCfg, head,
                "a head that is sold needs both: the GainType Buy, and the $type BuyHeadCfg with its price");
        }
        for (int i = 0; i < set.UsableFrames.Length; i++)
        {
            var frame = set.UsableFrames[i];
            faults.Require(frame.FrameId == i && i < frames.Length, frame, $"entry {i} must be frame {i}, with a picture in HeadFrameCfgs");
            faults.Require(i == 0 || frame.ExtraReward is not null, frame, $"frame {i} needs an ExtraReward");
        }
        foreach (var kind in Enum.GetValues<RewardType>())
            faults.Require(set.MailRwdDescs.ContainsKey(kind), set, $"MailRwdDescs lacks {kind}");
        for (var kind = AchievementType.None + 1; kind < AchievementType.End; kind++)
            faults.Require(tables.Get<AchievementCfgs>().AchievementDesc.ContainsKey(kind),
                tables.Get<AchievementCfgs>(), $"AchievementDesc lacks {kind}");
        faults.Require(player.StaminaRecoveryInterval > 0 && player.StaminaRecoveryValue > 0, player,
            "StaminaRecoveryInterval and StaminaRecoveryValue must be above 0, or stamina never comes back");
        faults.Require(player.StaminRecoverMax <= player.StaminaMax, player, "StaminRecoverMax must not be above StaminaMax");
        faults.Require(tables.Get<LoginCfg>().NameLenMin >= 3, tables.Get<LoginCfg>(),
            "NameLenMin must be 3 or more: shorter accounts can't be asked for");
    }
}
