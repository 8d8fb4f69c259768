namespace NetMsg.CardBattle;

/// <summary>One of the player's own moves.</summary>
[Request(170)] public partial class ReqOperationQ(int BattleId, Operation Operation);
[Request(169)] public partial class ReqLazyOperationQ(int BattleId, Operation Operation);

/// <summary>Two players were matched. Both build the same battle from the seed; the offensive fighter moves first.</summary>
[Reply(130)] public partial class EnterBattleFieldP(int BattleId, int Seed, FighterInfo Offensive, FighterInfo Defensive);
/// <summary>Every operation of the battle, the player's own too, in the one order that counts.</summary>
[Reply(131)] public partial class NoticeOperationP(Operation Operation);

/// <summary>The deck holds skin ids, shuffled.</summary>
[Record] public partial class FighterInfo(long PlayerId, List<int> Decks);

/// <summary>What a skill was aimed at. This one names the player alone.</summary>
[Child(1)] public partial class SkillParameter(long PlayerId);
[Child(2)] public partial class SkillCardParameter(long PlayerId, List<int> Cards) : SkillParameter(PlayerId);
[Child(3)] public partial class SkillFieldParameter(long PlayerId, List<int> Fields) : SkillParameter(PlayerId);
[Child(4)] public partial class SkillRowParameter(long PlayerId, List<int> Rows) : SkillParameter(PlayerId);
[Child(5)] public partial class SkillColumnParameter(long PlayerId, List<int> Columns) : SkillParameter(PlayerId);
