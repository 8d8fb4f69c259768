using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum TweenEnableBehaviour { None, Play, Restart }

public enum TweenDisableBehaviour { None, Pause, Rewind, Complete, Kill }

/// <summary>
/// Governs the tween components on its object when that is activated and deactivated. As it is, endless tweens rest while they are hidden.
/// </summary>
public sealed partial class TweenVisualManager : Component
{
    [Stored] public TweenEnableBehaviour OnEnableBehaviour = TweenEnableBehaviour.Play;
    [Stored] public TweenDisableBehaviour OnDisableBehaviour = TweenDisableBehaviour.Pause;

    protected override void OnEnable()
    {
        foreach (var tween in Tweens)
        {
            if (OnEnableBehaviour == TweenEnableBehaviour.Play) tween.Play();
            if (OnEnableBehaviour == TweenEnableBehaviour.Restart) tween.Restart();
        }
    }

    protected override void OnDisable()
    {
        foreach (var tween in Tweens)
        {
            switch (OnDisableBehaviour)
            {
                case TweenDisableBehaviour.Pause:
                    tween.Pause();
                    break;
                case TweenDisableBehaviour.Rewind:
                    tween.Rewind();
                    break;
                case TweenDisableBehaviour.Complete:
                    tween.Complete();
                    break;
                case TweenDisableBehaviour.Kill:
                    tween.Kill();
                    break;
            }
        }
    }

    TweenComponent[] Tweens => [.. Object.Components.OfType<TweenComponent>()];
}
