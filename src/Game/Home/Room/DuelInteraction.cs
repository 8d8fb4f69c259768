namespace Kelvarin.Game;

/// <summary>The card table lights up under a hint and a rattling padlock.</summary>
[Child<Image>(1)]
public partial class DuelInteraction : RoomEffect
{
    SceneObject _hintObj = null!;
    Image _lockImg = null!;

    public DuelInteraction Initialize()
    {
        _hintObj = Object.Children[0];
        _lockImg = Transform.GetChildComponent<Image>(1)!;
        Keep(Glow().Insert(0, FadeOut(_lockImg)).Insert(0, Rattle(_lockImg.Transform, 10)));
        return this;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _hintObj.IsActive = true;
        _lockImg.Object.IsActive = true;
    }

    protected override void OnEnd()
    {
        base.OnEnd();
        _hintObj.IsActive = false;
        _lockImg.Object.IsActive = false;
    }
}
