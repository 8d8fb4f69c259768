namespace Kelvarin.Game;

/// <summary>The waves beside a phone that rings.</summary>
static class RingingWaves
{
    const float Travel = 30, Seconds = 0.5f;

    public static void Start(RectTransform left, RectTransform right)
    {
        left.MoveBy(new(-Travel, 0), Seconds).Ease(Ease.Linear).Repeat();
        right.MoveBy(new(Travel, 0), Seconds).Ease(Ease.Linear).Repeat();
    }
}
