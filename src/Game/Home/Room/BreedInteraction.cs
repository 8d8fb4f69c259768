namespace Kelvarin.Game;

/// <summary>The dragon lights up and mumbles a line.</summary>
[Child<Label>(0)]
public partial class BreedInteraction : RoomEffect
{
    Label _text = null!;

    public BreedInteraction Initialize()
    {
        _text = Transform.GetChildComponent<Label>(0)!;
        Keep(Glow().Insert(0, FadeOut(_text)));
        return this;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _text.IsEnabled = true;
    }

    protected override void OnEnd()
    {
        base.OnEnd();
        _text.IsEnabled = false;
    }
}
