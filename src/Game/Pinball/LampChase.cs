namespace Kelvarin.Game.Pinball;

/// <summary>Runs a light along the sprites below its object.</summary>
[StoredName("PinballLampChase")]
public sealed partial class LampChase : Component
{
    [Stored] float _lampsPerSecond = 8;

    /// <summary>The distance from one lit lamp to the next.</summary>
    [Stored] int _spacing = 5;

    List<SpriteRenderer> _lamps = [];

    protected override void OnWake() => _lamps = Object.GetAllInChildren<SpriteRenderer>();

    protected override void OnFrame()
    {
        float head = (float)(World.Clock.Time * _lampsPerSecond % _spacing);
        for (int i = 0; i < _lamps.Count; i++)
        {
            float age = (head - i % _spacing + _spacing) % _spacing;
            _lamps[i].Color = _lamps[i].Color.WithAlpha(Math.Max(0.22f, 1 - age * 0.4f));
        }
    }
}
