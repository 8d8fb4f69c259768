using Kelvarin.Battles;

namespace Kelvarin.Bench;

static class Battles
{
    /// <summary>Whole battles between two computer opponents that nobody watches, on one core.</summary>
    [Benchmark("battles")]
    static Figure BattlesASecond()
    {
        const int round = 1000, wanted = 2000;
        int seed = 0;

        void Play()
        {
            for (int i = 0; i < round; i++) Duel.New(seed++, usesAllSkills: false).Play();
        }

        double speed = round / Measure.Median(15, Play);
        return new Figure(speed >= wanted, $"{speed:N0} battles a second", null, $"{wanted:N0} a second");
    }
}
