namespace Kelvarin.Game.Square;

/// <summary>A shot. It flies straight out of the dragon's mouth and turns with the dragon, until it hits something or ends.</summary>
[StoredName("SquareBullet")]
public sealed partial class Bullet : Component
{
    const float Range = 1300, FlightSeconds = 1;

    /// <summary>The path is tested at points this far apart, so that a long frame can't jump over a target.</summary>
    const float TestStep = 24;

    [Stored] public RectTransform BulletRT;

    ChatSocial _square = null!;
    Vector2 _tested;

    public void Launch(ChatSocial square)
    {
        _square = square;
        BulletRT.AnchoredPosition = Vector2.Zero;
        _tested = BulletRT.WorldBounds.Center;
        BulletRT.MoveYTo(-Range, FlightSeconds).OnComplete(Miss);
    }

    protected override void OnFrame()
    {
        var (from, to) = (_tested, BulletRT.WorldBounds.Center);
        _tested = to;
        int steps = 1 + (int)(Vector2.Distance(from, to) / TestStep);
        for (int i = 1; i <= steps; i++)
        {
            if (!_square.TryHit(Vector2.Lerp(from, to, (float)i / steps))) continue;
            End();
            return;
        }
    }

    /// <summary>Spends the shot without a hit.</summary>
    internal void Miss()
    {
        Player.Instance?.Chat.BulletHitNone();
        End();
    }

    void End()
    {
        _square.OnShotEnded();
        Object.Destroy();
    }
}
