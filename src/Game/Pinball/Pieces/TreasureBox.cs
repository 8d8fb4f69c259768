namespace Kelvarin.Game.Pinball;

/// <summary>A chest that opens when it is hit. Balls pass through it meanwhile.</summary>
[StoredName("PinballTreasureBox")]
public sealed partial class TreasureBox : TablePiece
{
    [Stored] int _gold;
    [Stored] ParticleSystem _particle;

    [ClipCall]
    public void BeOpened()
    {
        _particle.Restart();
        Pay(_gold);
        Get<Collider>()!.IsEnabled = true;
    }

    protected override void OnBallEnter(Ball ball)
    {
        Get<Collider>()!.IsEnabled = false;
        Play(Cfg.HitChest);
        Get<Animator>()!.SetTrigger(Cfg.TreasureTrigger);
    }
}
