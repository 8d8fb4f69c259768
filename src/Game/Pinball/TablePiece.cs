namespace Kelvarin.Game.Pinball;

/// <summary>The base of the table's pieces: it sorts their contacts with balls, and gives them sound, score and light.</summary>
public abstract partial class TablePiece : AssetNodeWidget, IContactBegin, IContactEnd
{
    protected AudioSource Audio => field ??= Object.Require<AudioSource>();

    protected static Manager Round => Manager.Instance!;
    protected static PinballManagerCfg Cfg => Round.ManagerCfg;

    public void OnContactBegin(Contact contact)
    {
        if (BallInPlay(contact) is { } ball) OnBallEnter(ball);
    }

    public void OnContactEnd(Contact contact)
    {
        if (BallInPlay(contact) is { } ball) OnBallExit(ball);
    }

    /// <summary>A collision has begun, or the ball has entered the trigger.</summary>
    protected virtual void OnBallEnter(Ball ball) { }

    protected virtual void OnBallExit(Ball ball) { }

    protected void Play(string sound) => Audio.PlayEffect(sound.LoadAudioClip(AssetRoot));

    /// <summary>Await the result for the sound's end, in real time.</summary>
    protected DelayAwaiter PlayToEnd(string sound)
    {
        Play(sound);
        return this.Delay(sound.LoadAudioClip(AssetRoot).Length);
    }

    /// <summary>Adds gold to the round and shows the amount over the piece.</summary>
    protected void Pay(int gold)
    {
        Round.Gold += gold;
        Round.Panel.Gains.Show(Transform.Position, gold);
    }

    /// <summary>Fires the piece's <see cref="HitFlash"/>, if it has one.</summary>
    protected void Flash() => Get<HitFlash>()?.Play();

    /// <summary>A uniformly random point inside a sphere around the origin.</summary>
    protected Vector3 Scatter(float radius)
    {
        var random = World.Random;
        while (true)
        {
            var point = new Vector3(random.Range(-1f, 1f), random.Range(-1f, 1f), random.Range(-1f, 1f));
            if (point.LengthSquared() <= 1) return point * radius;
        }
    }

    /// <summary>The direction of a vector in the table's plane; zero if it has none.</summary>
    protected static Vector3 Direction(Vector3 vector) =>
        vector.X * vector.X + vector.Z * vector.Z > 1e-8f ? Vector3.Normalize(vector with { Y = 0 }) : default;

    /// <summary>
    /// A routine that covers a share of the remaining way in each frame, and snaps to the local position when it is near.
    /// </summary>
    protected static IEnumerator<Wait> Approach(Transform moved, Vector3 goal, float share)
    {
        while (Vector3.Distance(moved.LocalPosition, goal) > 0.05f)
        {
            yield return Wait.Frame;
            moved.LocalPosition = Vector3.Lerp(moved.LocalPosition, goal, share);
        }
        moved.LocalPosition = goal;
    }

    // Contacts also end while the scene is being destroyed.
    static Ball? BallInPlay(Contact contact) => Manager.Instance is null ? null : Ball.Of(contact);
}
