namespace Kelvarin.Game;

/// <summary>The painting lights up under a rattling padlock.</summary>
[Child<RectTransform>(0)]
public partial class WallPaperInteraction : RoomEffect
{
    RectTransform _lockRect = null!;

    public WallPaperInteraction Initialize()
    {
        _lockRect = Transform.GetChildComponent<RectTransform>(0)!;
        Keep(Glow().Insert(0, Rattle(_lockRect, 6)));
        return this;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _lockRect.Object.IsActive = true;
    }

    protected override void OnEnd()
    {
        base.OnEnd();
        _lockRect.Object.IsActive = false;
    }
}
