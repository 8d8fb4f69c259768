namespace Kelvarin.Game;

/// <summary>A card that lies face down and turns over.</summary>
public sealed partial class CardFlip : Component
{
    const float ArriveTime = 0.25f, HalfTurnTime = 0.12f;

    [Stored] SceneObject _back, _face;

    /// <summary>What appears together with the face.</summary>
    [Stored] SceneObject? _light;

    Tween _turn;

    /// <summary>Lays the card down, and turns it over after a delay in seconds.</summary>
    public Tween TurnOver(float delay)
    {
        _turn.Kill();
        SetFaceUp(false);
        var card = _back.Parent!.Transform;
        card.LocalScale = new(0.3f, 0.3f, 1);
        return _turn = this.Sequence()
            .Append(card.ScaleTo(1, ArriveTime).Ease(Ease.OutBack))
            .Wait(delay)
            .Append(card.ScaleTo(new Vector3(0, 1.1f, 1), HalfTurnTime).Ease(Ease.InQuad))
            .Append(() => SetFaceUp(true))
            .Append(card.ScaleTo(1, 2 * HalfTurnTime).Ease(Ease.OutBack));
    }

    void SetFaceUp(bool isFaceUp)
    {
        _back.IsActive = !isFaceUp;
        _face.IsActive = isFaceUp;
        _light?.IsActive = isFaceUp;
    }
}
