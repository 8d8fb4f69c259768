namespace Kelvarin.Game.Pinball;

/// <summary>A hit on the boss's bar: it flashes, and the lost piece falls off. Its children are the pieces, used in turn.</summary>
[StoredName("PinballLostHealth")]
public sealed partial class LostHealth : Component
{
    const float FlashSeconds = 0.3f, FallSeconds = 0.7f, LeastWidth = 14;

    [Stored] Image _flash;

    int _next;

    /// <param name="left">The part of the bar that is left.</param>
    /// <param name="lost">The part that this hit cost.</param>
    public void Show(float left, float lost)
    {
        _flash.KillTweens();
        (_flash.FillAmount, _flash.Color) = (left, _flash.Color.WithAlpha(0.85f));
        _flash.FadeTo(0, FlashSeconds);

        var piece = Object.Child(_next).Get<Image>()!;
        _next = (_next + 1) % Object.Children.Count;
        var (rect, bar) = (piece.Object.Rect!, Object.Rect!.Size);
        piece.KillTweens();
        rect.KillTweens();
        rect.Size = new(Math.Max(lost * bar.X, LeastWidth), bar.Y);
        (rect.AnchoredPosition, rect.LocalAngles) = (new(left * bar.X + rect.Size.X / 2, bar.Y / 2), default);
        piece.Color = piece.Color.WithAlpha(1);
        rect.MoveBy(new(26, -84), FallSeconds).Ease(Ease.InQuad);
        rect.TurnTo(-70, FallSeconds);
        piece.FadeTo(0, FallSeconds).Ease(Ease.InQuart);
    }
}
