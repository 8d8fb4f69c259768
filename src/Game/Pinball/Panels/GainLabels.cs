namespace Kelvarin.Game.Pinball;

/// <summary>Numbers that rise from a piece when it pays. Its children are the labels, used in turn.</summary>
[StoredName("PinballGainLabels")]
public sealed partial class GainLabels : Component
{
    const float Seconds = 0.7f, StartHeight = 50, Rise = 70;

    [Stored] Camera _camera;

    int _next;

    public void Show(Vector3 worldPosition, int gold)
    {
        var label = Object.Child(_next).Get<Label>()!;
        _next = (_next + 1) % Object.Children.Count;
        var rect = label.Object.Rect!;
        label.KillTweens();
        rect.KillTweens();
        label.Text = $"+{gold}";
        label.Color = label.Color.WithAlpha(1);
        rect.AnchoredPosition = _camera.ToScreen(worldPosition).AsVector2() + new Vector2(0, StartHeight);
        rect.MoveBy(new(0, Rise), Seconds);
        label.FadeTo(0, Seconds).Ease(Ease.InQuad);
    }
}
