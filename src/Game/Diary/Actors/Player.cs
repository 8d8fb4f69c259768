namespace Script.UI.Diary;

/// <summary>The figure that the stick steers.</summary>
[StoredName("DiaryPlayer")]
public sealed partial class Player : Actor
{
    /// <summary>What the room has to be told.</summary>
    [Flags]
    public enum PlayerStateType { None = 2, HasMoved = 4, HasStoped = 8 }

    /// <summary>World units a second at full deflection of the stick.</summary>
    [Stored] float _speed = 4;

    /// <summary>The animator's bool for walking.</summary>
    [Stored] string _walkingAnimation = "Walk";

    Animator _animator = null!;
    Body2D _rigidbody = null!;
    Vector2 _velocity;
    bool _inDialoguing;

    /// <summary>Collected between two reports to the room, which reset it.</summary>
    public PlayerStateType SyncState { get; set; }

    public Vector2 Position => _rigidbody.Position;

    /// <summary>A talk holds the player.</summary>
    public bool IsInDialogue => _inDialoguing;

    /// <param name="percentage">The stick's deflection, from 0 to 1.</param>
    public void Move(Vector2 direction, float percentage)
    {
        if (_inDialoguing) return;
        if (_velocity == default) _animator.SetBool(_walkingAnimation, true);
        _velocity = direction * (_speed * percentage);
        Face(_velocity.X);
        SyncState |= PlayerStateType.HasMoved;
    }

    public void MoveEnd()
    {
        _velocity = default;
        _animator.SetBool(_walkingAnimation, false);
        SyncState |= PlayerStateType.HasStoped;
    }

    /// <summary>Puts the figure there at once.</summary>
    public void Transport(float x, float y) => Transform.Position = new(x, y, 0);

    public void InDialoguing(bool isTalking)
    {
        _inDialoguing = isTalking;
        if (isTalking) MoveEnd();
    }

    protected override void OnWake()
    {
        _animator = Get<Animator>()!;
        _rigidbody = Get<Body2D>()!;
    }

    protected override void OnEnable() => (JoyStick.OnStickMove, JoyStick.OnStickMoveEnd) = (Move, MoveEnd);

    protected override void OnDisable() => (JoyStick.OnStickMove, JoyStick.OnStickMoveEnd) = (null, null);

    protected override void OnFixedStep()
    {
        if (_velocity != default) _rigidbody.MovePosition(_rigidbody.Position + _velocity * World.Clock.FixedStep);
    }
}
