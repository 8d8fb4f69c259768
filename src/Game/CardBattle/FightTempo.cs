using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Game;

/// <summary>Chooses how fast a turn's fight is played: a short one takes its time, and a long one is over within seven seconds.</summary>
static class FightTempo
{
    /// <summary>Seconds. The frames between two events, which no tempo shortens, come on top.</summary>
    const float LongestFight = 6;

    /// <param name="waiting">The events that follow the start of the fight.</param>
    public static float Of(IEnumerable<IRenderable> waiting)
    {
        var fight = waiting.TakeWhile(next => next is not (RenderAutoFightFinished or RenderGameOver));
        return Math.Max(1, fight.Sum(DurationOf) / LongestFight);
    }

    /// <summary>Roughly the seconds that an event takes at a tempo of 1.</summary>
    static float DurationOf(IRenderable played) => played switch
    {
        RenderPropertyModify { BeHurtable: Crystal } or RenderCrystalResonance => 1,
        RenderPropertyModify { Property: Script.UI.CardBattle.Renderers.PropertyType.Health, Value: < 0 } => 0.3f,
        RenderPropertyModify => 0,
        RenderTriggerPassiveSkill { TargetPositions.Count: > 0 } => 0.9f,
        RenderAttack or RenderDrawCard => 0.65f,
        _ => 0.35f,
    };
}
