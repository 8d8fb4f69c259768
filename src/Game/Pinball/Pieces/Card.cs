namespace Kelvarin.Game.Pinball;

public enum CardState { Standing, Siting, StandingUp, SitingDown }

/// <summary>A drop target in a set of three. It pays and sinks into the table; when all three are down, they rise together.</summary>
[StoredName("PinballCard")]
public sealed partial class Card : TablePiece
{
    const float Depth = 1.5f, MoveShare = 0.5f;

    [Stored] Card _card1, _card2;
    [Stored] int Gold;
    [Stored] Vector3 _speedPlus;

    Collider _col = null!;
    Vector3 _standPos;
    Routine? _move;
    bool _isSetRising;

    /// <summary>Setting one of the two moving states starts that move.</summary>
    [Stored]
    public CardState State
    {
        get;
        set
        {
            field = value;
            if (!IsRunning) return;
            _move?.Stop();
            if (value == CardState.SitingDown) _move = Run(Move(_standPos - new Vector3(0, Depth, 0), CardState.Siting));
            else if (value == CardState.StandingUp) _move = Run(Move(_standPos, CardState.Standing));
        }
    }

    public void StandUp()
    {
        _isSetRising = false;
        State = CardState.StandingUp;
        _col.IsEnabled = true;
    }

    public async void AllStandUp()
    {
        _isSetRising = _card1._isSetRising = _card2._isSetRising = true;
        await PlayToEnd(Cfg.RefreshCard);
        StandUp();
        _card1.StandUp();
        _card2.StandUp();
    }

    protected override void OnWake()
    {
        _col = Get<Collider>()!;
        _standPos = Transform.LocalPosition;
        State = CardState.Standing;
    }

    protected override void OnBallExit(Ball ball)
    {
        // Two balls may leave it in one step.
        if (!_col.IsEnabled) return;
        Play(Cfg.HitCard);
        Pay(Gold);
        State = CardState.SitingDown;
        ball.Velocity += Direction(_speedPlus) * 2;
        _col.IsEnabled = false;
        RaiseSetIfDown();
    }

    IEnumerator<Wait> Move(Vector3 goal, CardState end)
    {
        yield return Wait.For(Approach(Transform, goal, MoveShare));
        _move = null;
        State = end;
        // The last card may have been hit while this one was still sinking.
        if (end == CardState.Siting) RaiseSetIfDown();
    }

    void RaiseSetIfDown()
    {
        if (!_isSetRising && _card1.State == CardState.Siting && _card2.State == CardState.Siting) AllStandUp();
    }
}
