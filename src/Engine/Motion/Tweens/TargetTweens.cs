using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Operations on all tweens of a target, and tweens of arbitrary values through a getter and a setter.</summary>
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

        /// <summary>Completes all tweens of the target; infinite ones keep running.</summary>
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

        public void PlayTweens() => Tweens.Any(target, static run =>
        {
            run.Play();
            return false;
        });

        /// <summary>Tweens a number. The tween is killed when this target is destroyed.</summary>
        public Tween TweenTo(Func<float> get, Action<float> set, float to, float duration) =>
            new TweenAccess<float>(get, set).Tween(target, to, duration);

        /// <summary>Tweens a colour or a vector. The tween is killed when this target is destroyed.</summary>
        public Tween TweenTo<T>(Func<T> get, Action<T> set, T to, float duration) where T : unmanaged =>
            new TweenAccess<T>(get, set).Tween(target, to, duration);

        /// <summary>Creates an empty sequence, which is killed when this target is destroyed.</summary>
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
