namespace Script.UI.Diary;

/// <summary>A figure's pictures: one standing and two for its steps, for each look. An animator sets the frame.</summary>
public sealed partial class WalkFrames : Component
{
    const int Frames = 3;

    [Stored] Sprite[] _sprites = [];

    int _frame, _look;

    [Stored]
    public int Frame
    {
        get => _frame;
        set
        {
            if (_frame == value) return;
            _frame = value;
            Show();
        }
    }

    /// <summary>Chooses one of the looks for a player, who keeps it.</summary>
    public void Dress(long playerId)
    {
        _look = (int)(playerId % (_sprites.Length / Frames));
        Show();
    }

    protected override void OnWake() => Show();

    void Show()
    {
        if (IsAwake || _sprites.Length > 0) Get<SpriteRenderer>()?.Sprite = _sprites[_look * Frames + Math.Clamp(_frame, 0, Frames - 1)];
    }
}
