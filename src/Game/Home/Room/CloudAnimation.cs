namespace Kelvarin.Game;

/// <summary>A dragon that flies across the sky and back, and a line of clouds that appears as it passes the centre.</summary>
public partial class CloudAnimation : Component
{
    [Stored] public RectTransform LineTransform;
    [Stored] public CanvasGroup LineCG;
    [Stored] public RectTransform DragonTransform;

    /// <summary>Seconds for each of the four legs.</summary>
    [Stored] public float MoveSpeed;
    [Stored] public Vector2 CenterPos, StartPos, RightPos;

    /// <summary>The dragon's angles on the way back.</summary>
    [Stored] public Vector3 Rotate;

    /// <summary>Where the clouds drift to.</summary>
    [Stored] public Vector2 LinePos;

    Vector2 _lineStart;

    protected override void OnCreate() => _lineStart = LineTransform.AnchoredPosition;

    protected override void OnEnable()
    {
        DragonTransform.AnchoredPosition = StartPos;
        LineTransform.AnchoredPosition = _lineStart;
        LineCG.Alpha = 0;
        DragonStartMove();
        LineTransform.MoveTo(LinePos, MoveSpeed * 2).Ease(Ease.Linear).BackAndForth();
    }

    protected override void OnDisable()
    {
        DragonTransform.KillTweens();
        LineTransform.KillTweens();
        LineCG.KillTweens();
    }

    void DragonStartMove()
    {
        DragonTransform.LocalAngles = Vector3.Zero;
        FlyIn(DragonRightMove);
    }

    void DragonRightMove() => FlyOut(RightPos, DragonCenterMove);

    void DragonCenterMove()
    {
        DragonTransform.LocalAngles = Rotate;
        FlyIn(DragonLeftMove);
    }

    void DragonLeftMove() => FlyOut(StartPos, DragonStartMove);

    void FlyIn(Action next)
    {
        DragonTransform.MoveTo(CenterPos, MoveSpeed).Ease(Ease.Linear).OnComplete(next);
        LineCG.FadeTo(1, 1).Delay(2);
    }

    void FlyOut(Vector2 edge, Action next)
    {
        DragonTransform.MoveTo(edge, MoveSpeed).Ease(Ease.Linear).OnComplete(next);
        LineCG.FadeTo(0, 1).Delay(3);
    }
}
