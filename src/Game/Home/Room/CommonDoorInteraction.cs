namespace Kelvarin.Game;

/// <summary>A thing that lights up and fades.</summary>
public partial class CommonDoorInteraction : RoomEffect
{
    public CommonDoorInteraction Initialize()
    {
        Keep(Glow());
        return this;
    }
}
