namespace Kelvarin.Game;

/// <summary>Numbers that jump out of whatever is hit. Its children are the labels, which take turns.</summary>
public sealed partial class DamageNumbers : Component
{
    const float _seconds = 0.6f, _rise = 70;

    [Stored] Camera _camera;

    (Label Label, Vector2 Start, float Age)[] _numbers = [];
    int _turn;

    public void Show(Vector3 worldPosition, int number)
    {
        _turn = (_turn + 1) % _numbers.Length;
        ref var shown = ref _numbers[_turn];

        // Numbers in quick succession stand side by side.
        shown.Start = _camera.ToScreen(worldPosition).AsVector2() + new Vector2((_turn % 3 - 1) * 40, 20);
        shown.Age = 0;
        shown.Label.Text = NumberText.Of(number);
        shown.Label.Object.IsActive = true;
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
