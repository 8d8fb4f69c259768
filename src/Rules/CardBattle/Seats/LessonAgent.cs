using Kelvarin.Rules;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Agents;

/// <summary>The seat of a lesson. A lesson that reaches the last round is lost, not tied.</summary>
public class LessonAgent(long viewTargetId, BattleInitData initData, BattleHost host) : AIAgent(viewTargetId, initData, host)
{
    /// <summary>The set-up in which the coach's moves are scripted.</summary>
    const int ScriptedLesson = 2;

    /// <summary>The guides of the first lessons, in their order. The last lesson has none.</summary>
    public static IReadOnlyList<GuideNameEnum> Guides { get; } =
        [GuideNameEnum.CardTutorialFirst, GuideNameEnum.CardTutorialSecond, GuideNameEnum.CardTutorialA, GuideNameEnum.CardTutorialB];

    protected override AI NewComputer(Fighter fighter) =>
        InitData.Id == ScriptedLesson ? new TutorialAI(this, fighter) : base.NewComputer(fighter);

    protected internal override void EndAtRoundLimit() => Server.GameOver(ViewTargetId, EndReason.Rounds);
}
