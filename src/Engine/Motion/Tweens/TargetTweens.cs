using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>All tweens of a target at once, and tweens of anything that code can read and set.</summary>
public static class TargetTweens
{
    /// <param name="target">A component, or an object with all its components. A sequence belongs to its owner.</param>
    extension(Destroyable target)
    {
        public bool IsTweening => Tweens.Any(target, static run => run.IsPlaying);

        public void KillTweens() => Tweens.Any(target, static run =>
        {
            run.Kill();
            return false;
        });

        /// <summary>Takes them to their ends; those without an end go on.</summary>
        public void CompleteTweens(bool callbacks = true) => Tweens.Any(target, run =>
        {
            run.Complete(callbacks);
            return false;
        });

        public void PauseTweens() => Tweens.Any(target, static run =>
        {
            run.Pause();
            return false;
        });

        /// <summary>Moves any number that belongs to this target.</summary>
        public Tween TweenTo(Func<float> get, Action<float> set, float to, float duration) =>
            new TweenAccess<float>(get, set).Tween(target, to, duration);

        /// <summary>The same for a colour or a vector.</summary>
        public Tween TweenTo<T>(Func<T> get, Action<T> set, T to, float duration) where T : unmanaged =>
            new TweenAccess<T>(get, set).Tween(target, to, duration);

        /// <summary>Steps that start one after another, together or at set times. It ends when this target is gone.</summary>
        public Tween Sequence() => Tween.Sequence(target);
    }

    extension(Material material)
    {
        public Tween ColorTo(string property, Color to, float duration) =>
            new TweenAccess<Color>(() => material.GetColor(property), value => material.Set(property, value)).Tween(material, to, duration);

        public Tween NumberTo(string property, float to, float duration) =>
            new TweenAccess<float>(() => material.GetFloat(property), value => material.Set(property, value)).Tween(material, to, duration);
    }
}
