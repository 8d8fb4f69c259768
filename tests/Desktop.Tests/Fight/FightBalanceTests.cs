using Kelvarin.Game;
using Kelvarin.Tests;
using static Kelvarin.Desktop.Tests.FightGame;

namespace Kelvarin.Desktop.Tests;

[Collection("phone")]
public sealed class FightBalanceTests(FightGame game) : IClassFixture<FightGame>
{
    [Fact]
    public void Table()
    {
        int[] levels = [1, 3, 5, 8, 11, 14, 17, 20], monsters = [1, 3, 5, 6, 7, 8, 9, 10, 11, 12];
        foreach (int kind in new[] { 3 })
        foreach (float skill in new[] { 0f, 0.5f, 1f })
        foreach (int level in levels)
        {
            var line = $"kind {kind} skill {skill} level {level,2}:";
            foreach (int monster in monsters)
            {
                int won = 0; double left = 0, hp = 0;
                const int Runs = 2;
                for (int seed = 1; seed <= Runs; seed++)
                {
                    Dragon.Level = level; Dragon.ModifyLevel(0);
                    Dragon.NowHp = Dragon.HpMax;
                    game.Open(monster, seed);
                    if (game.Play(skill, seed) is { } time) { won++; left += time; }
                    hp += FightGame.Fight.PlayerFightActor.HpPercent;
                }
                line += $"  {monster}:{won}/{Runs} t{left / Math.Max(won, 1):0} h{hp / Runs:0.0}";
            }
            File.AppendAllText("/tmp/fight/balance.txt", line + "\n");
        }
    }
}
