namespace Kelvarin.Game;

/// <summary>Numbers that jump out of whatever is hit. Its children are the labels, which take turns.</summary>
public sealed partial class DamageNumbers : Component
{
    const float _seconds = 0.6f, _rise = 70, _gap = 24;

    [Stored] Camera _camera;

    (Label Label, Vector2 Start, float Age)[] _numbers = [];
    int _turn;

    public void Show(Vector3 worldPosition, int number)
    {
        _turn = (_turn + 1) % _numbers.Length;
        ref var shown = ref _numbers[_turn];
        shown.Age = _seconds;
        shown.Label.Text = NumberText.Of(number);
        shown.Start = FindRoom(shown.Label, _camera.ToScreen(worldPosition).AsVector2() + new Vector2(0, 20));
        shown.Age = 0;
        shown.Label.Object.IsActive = true;
    }

    /// <summary>Numbers in quick succession stand side by side: the next to the right, the one after it to the left.</summary>
    Vector2 FindRoom(Label label, Vector2 start)
    {
        float width = label.Layout.PreferredWidth + _gap;
        for (int step = 0; ; step++)
        {
            var place = start + new Vector2((step + 1) / 2 * (step % 2 == 0 ? -width : width), 0);
            if (!IsTaken(place, width)) return place;
        }
    }

    bool IsTaken(Vector2 place, float width)
    {
        foreach (var (label, start, age) in _numbers)
        {
            if (age >= _seconds) continue;
            var apart = Vector2.Abs(start - place);
            if (apart.X < (width + label.Layout.PreferredWidth) / 2 && apart.Y < label.FontSize) return true;
        }
        return false;
    }

    protected override void OnCreate() => _numbers = [.. Object.Children.Select(child => (child.Get<Label>()!, Vector2.Zero, _seconds))];

    protected override void OnLateFrame()
    {
        foreach (ref var number in _numbers.AsSpan())
        {
            var label = number.Label;
            label.Object.IsActive = number.Age < _seconds;
            if (!label.Object.IsActive) continue;
            float left = 1 - number.Age / _seconds;
            label.Transform.Position = new Vector3(number.Start + new Vector2(0, _rise * (1 - left * left * left)), 0);
            label.Color = label.Color.WithAlpha(Math.Min(1, left * 4));
            number.Age += World.Clock.Delta;
        }
    }
}
