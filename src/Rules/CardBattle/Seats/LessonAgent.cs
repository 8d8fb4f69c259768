using Kelvarin.Rules;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Agents;

/// <summary>The seat of a lesson. A lesson that reaches the last round is lost, not tied.</summary>
public class LessonAgent(long viewTargetId, BattleInitData initData, BattleHost host) : AIAgent(viewTargetId, initData, host)
{
    /// <summary>The set-up in which the coach's moves are scripted.</summary>
    const int ScriptedLesson = 2;

    protected override AI NewComputer(Fighter fighter) =>
        InitData.Id == ScriptedLesson ? new TutorialAI(this, fighter) : base.NewComputer(fighter);

    protected internal override long RoundLimitLoser => ViewTargetId;
}
