namespace Kelvarin.Game;

/// <summary>The battery charges, stays lit for a second and fades.</summary>
public partial class BatteryInteraction : RoomEffect
{
    public BatteryInteraction Initialize()
    {
        Keep(this.Sequence().Append(_img.FadeTo(1, FadeDuration).Ease(Ease.OutQuart)).Wait(1).Append(FadeOut(_img)));
        return this;
    }
}
