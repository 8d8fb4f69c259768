using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.Pinball;

namespace Kelvarin.Desktop.Tests;

static class PinballRounds
{
    /// <summary>Loads the table and lets its balls come to rest.</summary>
    public static Manager StartPinball(this Phone phone, int boss = 1, int seed = 1)
    {
        var former = Manager.Instance;
        Manager.BossId = boss;
        phone.World.Random.Seed(seed);
        LoadScene.Load(LoadScene.Pinball, silent: true);
        phone.Until(() => Manager.Instance is { } round && round != former);
        phone.Settle();
        return Manager.Instance!;
    }

    /// <summary>Particles and sounds don't affect the play, and would cost a long run most of its time.</summary>
    public static void SkipEffects(this Manager round)
    {
        foreach (var particles in round.All<ParticleSystem>()) particles.IsEnabled = false;
        AudioManager.Stop(AudioChannelType.Background);
    }

    public static List<T> All<T>(this Manager round) where T : class => round.Object.Parent!.GetAllInChildren<T>();
}
