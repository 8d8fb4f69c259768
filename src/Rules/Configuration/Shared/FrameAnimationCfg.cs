using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum AnimationType { Loop, One }

/// <summary>A sequence of pictures. There are many, each with a name of its own.</summary>
public sealed partial class FrameAnimationCfg
{
    [Stored] public AnimationType Type;

    /// <summary>Seconds that each picture stays.</summary>
    [Stored] public float Duration;
    [Stored, Sprite, AtLeast(1)] public string[] Sprites = [];
}
