using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum TweenEnableBehaviour { None, Play, Restart }

public enum TweenDisableBehaviour
{
    None,

    /// <summary>Stops where it is, so that a hidden loop costs nothing.</summary>
    Pause,
    Rewind,
    Complete,
    Kill,
}

/// <summary>Plays and stops the tween components on its object together, when the object is activated and deactivated.</summary>
public sealed partial class TweenVisualManager : Component
{
    [Stored] public TweenEnableBehaviour OnEnableBehaviour;
    [Stored] public TweenDisableBehaviour OnDisableBehaviour;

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
