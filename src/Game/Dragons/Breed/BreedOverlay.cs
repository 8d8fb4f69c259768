namespace Kelvarin.Game;

/// <summary>A box or an animation over the dragon's app. It blocks the back key while it is visible.</summary>
public abstract partial class BreedOverlay : Frame
{
    public override bool PushToStack => false;
}
