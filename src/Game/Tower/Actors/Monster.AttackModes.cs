/*
 * Implements a monster's attacks on the scene clock: the base class records each use, and a
 * subclass delivers the hit itself or fires its weapon. DoAttack doesn't test CanDoAttack, so the
 * cool-down binds only callers that ask first.
 */
namespace Script.UI.BabelTowers;

public partial class Monster
{
    /// <summary>A named attack with its cool-down.</summary>
    public abstract class AttackMode(Clock clock)
    {
        /// <summary>The scene time of the last use, or of its creation.</summary>
        public double LastTimeStamp { get; private set; } = clock.SceneTime;

        public abstract BabelNpcAttackModeCfg ModeCfg { get; }

        /// <summary>
        /// With a last use at 10 and an Interval of 2, it is ready from 12 on.
        /// </summary>
        public bool CanDoAttack() => clock.SceneTime >= LastTimeStamp + ModeCfg.Interval;

        public virtual void DoAttack(Actor attacker, Actor? actor) => LastTimeStamp = clock.SceneTime;
    }

    public sealed class ShortRangeAttack(BabelNpcShortRangeAttackCfg cfg, Clock clock) : AttackMode(clock)
    {
        public BabelNpcShortRangeAttackCfg Cfg => cfg;
        public override BabelNpcAttackModeCfg ModeCfg => cfg;

        public override void DoAttack(Actor attacker, Actor? actor)
        {
            // The cool-down starts even if the target is null or can't be hit.
            base.DoAttack(attacker, actor);
            (actor as IBeAttackedable)?.BeAttacked(new AttackInfo(cfg.Damage, cfg.DrawBack, attacker.MovingDirection));
        }
    }

    public sealed class LongRangeAttack(BabelNpcLongRangeAttackCfg cfg, Weapon weapon, Clock clock) : AttackMode(clock)
    {
        public BabelNpcLongRangeAttackCfg Cfg => cfg;
        public Weapon Weapon => weapon;
        public override BabelNpcAttackModeCfg ModeCfg => cfg;

        public override void DoAttack(Actor attacker, Actor? actor)
        {
            base.DoAttack(attacker, actor);
            // The weapon gets no target from here; actor goes unused.
            weapon.Shot();
        }
    }
}
