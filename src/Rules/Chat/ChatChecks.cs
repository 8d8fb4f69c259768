/*
 * Compares the chat tables with one another and with the heads, missions and upgrades that they
 * refer to by number. TableProblems.Of creates the check and runs it. Each failed rule adds a
 * problem and the check goes on, so one run can report several.
 */
namespace Kelvarin.Rules;

sealed class ChatChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (chat, npcs, checks, missions) =
            (tables.Get<ChatCfg>(), tables.Get<NpcCfgs>(), tables.Get<ChatProcessCheckCfgs>(), tables.Get<WishMissionCfgs>());
        foreach (var (id, npc) in npcs.Npcs)
        {
            faults.Require(npc.Id == id, npc, $"{npc.Name} stands under {id}, but says {npc.Id}");
            // Heads count from 0: with 12 of them, 11 is the last that passes.
            faults.Require(npc.Head < tables.Get<HeadCfgs>().Length, npc, $"there is no head {npc.Head}");
        }
        // Covers ids 0 to 2, as End only closes the range. The indexer of NpcCfgs gives null for
        // an unknown id, so a gap is reported instead of throwing.
        for (var id = SpecialNpcIdEnum.IllustratedStrategy; id < SpecialNpcIdEnum.End; id++)
            faults.Require(npcs[(int)id] is not null, npcs, $"_dict lacks {(int)id}, the entry for {id}");
        faults.Require(npcs.Npcs.Values.Any(npc => npc.Type == NpcType.Phone), npcs, "somebody must be of type Phone to call the player");
        foreach (var gift in tables.Get<GiftItemCfg>().Table)
            faults.Require(npcs[gift.ReciverId] is not null, gift, $"there is nobody with id {gift.ReciverId} to receive it");
        faults.Require(missions[chat.StartBaiWalkTask] is not null, chat, $"StartBaiWalkTask: there is no mission {chat.StartBaiWalkTask}");
        // An upgrade leads from one level to the next, so 4 rows make 5 levels.
        int levels = tables.Get<UpgradeCfg>().Length + 1;
        faults.Require(checks.Length >= levels, checks, $"the phone has {levels} levels: each needs a row, most of them empty");
        for (int i = 0; i < checks.Length; i++)
            faults.Require(checks.Table[i].CheckId == i + 1, checks.Table[i],
                $"CheckId {checks.Table[i].CheckId} stands where {i + 1} belongs");
        // Math.Min keeps the index inside a table that is too short, which has been reported
        // above. Rows after the levels may ask for any SystemLevel.
        for (int i = 0; i < Math.Min(levels, checks.Length); i++)
            foreach (var check in checks.Table[i].Checks.OfType<CheckSystemLevel>())
                faults.Require(check.SystemLevel == i + 1, check,
                    $"row {i + 1} is looked at when the phone reaches level {i + 1}: SystemLevel must be the same");
        // ChatCfg.TagNames tests 1 << index in an int: 31 tags take bits 0 to 30 and leave the
        // sign bit alone.
        faults.Require(chat.Tags.Length <= 31, chat, "there can be at most 31 Tags");
        faults.Require(tables.Get<DialogueGuideCfgs>().Length == (int)GuideNameEnum.End - 1,
            tables.Get<DialogueGuideCfgs>(), "each guide needs a row");
        foreach (var type in Enum.GetValues<QuestionType>())
            faults.Require(tables.Get<QuestionExplainCfgs>()._quesExplainDic.ContainsKey(type),
                tables.Get<QuestionExplainCfgs>(), $"_quesExplainDic lacks {type}");
        foreach (var type in Enum.GetValues<StrategyType>())
            faults.Require(tables.Get<StrategyCfgs>()._strategyDic.ContainsKey(type),
                tables.Get<StrategyCfgs>(), $"_strategyDic lacks {type}");
    }
}
