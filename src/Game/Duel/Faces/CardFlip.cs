namespace Kelvarin.Game;

/// <summary>A card that arrives face down, trembles and turns over. Its back and its face lie in the same object.</summary>
public sealed partial class CardFlip : Component
{
    const float ArriveTime = 0.3f, TrembleTime = 0.45f, HalfTurnTime = 0.14f;

    [Stored] SceneObject _back, _face;

    Tween _turn;

    /// <param name="delay">Seconds that the card lies still.</param>
    /// <param name="onFaceUp">Runs when the face appears.</param>
    public Tween TurnOver(float delay = 0, Action? onFaceUp = null)
    {
        _turn.Kill();
        SetFaceUp(false);
        var card = _back.Parent!.Transform;
        card.LocalScale = new(0.2f, 0.2f, 1);
        return _turn = this.Sequence()
            .Append(card.ScaleTo(1, ArriveTime).Ease(Ease.OutBack))
            .Wait(delay)
            .Append(card.TurnBy(new Vector3(0, 0, 4), TrembleTime / 6).BackAndForth(6))
            .Append(card.ScaleTo(new Vector3(0, 1.1f, 1), HalfTurnTime).Ease(Ease.InQuad))
            .Append(() =>
            {
                SetFaceUp(true);
                onFaceUp?.Invoke();
            })
            .Append(card.ScaleTo(1, 2 * HalfTurnTime).Ease(Ease.OutBack));
    }

    void SetFaceUp(bool isFaceUp)
    {
        _back.IsActive = !isFaceUp;
        _face.IsActive = isFaceUp;
    }
}
