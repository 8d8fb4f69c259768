namespace Kelvarin.Game;

/// <summary>A neon sign lights up, flickers twice and fades.</summary>
public partial class NeonLogoInteraction : RoomEffect
{
    public NeonLogoInteraction Initialize()
    {
        Keep(this.Sequence()
            .Append(_img.FadeTo(1, 0.2f))
            .Wait(0.2f)
            .Append(_img.FadeTo(0, 0.1f).BackAndForth(4))
            .Wait(0.5f)
            .Append(_img.FadeTo(0, FadeDuration)));
        return this;
    }
}
