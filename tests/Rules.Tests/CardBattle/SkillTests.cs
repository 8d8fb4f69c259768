using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Tests;

public class SkillTests
{
    /// <summary>
    /// Hand, board, steps, and the state that they lead to. The cards at 53 and 54 have no skill; cards are 2/5 unless given.
    /// </summary>
    static readonly (int[] Hand, string Board, string Steps, string State)[] Cases =
    [
        ([], "0:1 2:53/2/1", "use 0 2", "0 2/5, 2 2/3"),
        ([], "0:1 4:53/2/4", "use 0 4", "0 2/5, 4 2/5"),
        ([2], "6:53/7/9", "play 2 0; use 0 6", "0 2/5, 6 2/5"),
        ([3], "6:53/7/9", "play 3 0; use 0 6", "0 2/5, 6 7/3"),
        ([], "0:4 6:53", "use 0 6; !use 0 6", "0 2/5, 6 2/4"),
        ([5], "6:53 7:53 8:53 11:53", "play 5 0", "0 2/5, 6 2/4, 7 2/5, 8 2/4, 11 2/5"),
        ([6], "", "play 6 0", "0 2/5 immune"),
        ([7], "0:53 2:53", "play 7 1", "0 4/5, 1 2/5, 2 2/5"),
        ([8], "6:4", "play 8 0; use 0 6; end; begin; !use 6 0", "0 2/5, 6 2/3 silent"),
        ([8, 8], "6:53 8:53", "play 8 0; use 0 6; play 8 2; !use 2 6; use 2 8", "0 2/5, 2 2/5, 6 2/5 silent, 8 2/5 silent"),
        ([9], "1:6 2:53", "play 9 0", "0 6/5, 1 2/5, 2 2/5"),
        ([10], "6:53", "play 10 2; use 2 6; end; begin; end; begin", "2 2/5, crystals1 233, crystals2 323"),
        ([], "0:4/2/1 2:11/2/1 6:53 8:53", "end; begin; end", "6 2/3, 8 2/3, hand1 4"),
        ([12], "2:53 6:53", "play 12 0; use 0 0 6", "2 2/5"),
        ([], "0:13 6:53", "end", "0 2/5, 6 1/3"),
        ([], "0:14 2:6", "use 0 2", "0 2/5, hand1 6"),
        ([15, 15], "6:53/0/5", "play 15 0; use 0 6; play 15 2; use 2 0", "0 5/2, 2 2/5"),
        ([16], "2:56 3:56 4:53", "play 16 0", "0 2/5, 2 4/5, 3 2/5, 4 2/5"),
        ([17], "2:53 3:53 8:53 9:53/2/1", "play 17 0; use 0 1", "0 2/5, 2 2/4, 3 2/4, 8 2/4, crystals1 323, crystals2 323"),
        ([], "0:18/2/1 6:53", "end; begin; end", "6 2/3, crystals2 233"),
        ([], "0:19 6:53/2/2 7:53", "end", "0 2/5, 7 2/3"),
        ([20], "6:53/2/1 7:53 8:53", "play 20 0; use 0 0", "0 2/5, 7 2/4, 8 2/5"),
        ([21], "6:54 8:53", "play 21 0; use 0 6", "0 2/5, 8 2/5"),
        ([], "0:22 2:53", "use 0 2", "0 2/5, 2 3/4"),
        ([], "0:23 6:53", "use 0 6", "0 2/5, 6 1/5"),
        ([24], "6:53 7:53 8:53", "play 24 0; use 0 0", "0 2/5, 6 2/5 disarmed, 7 2/5 disarmed, 8 2/5"),
        ([], "0:25 6:53/1/9 7:53/1/9", "end; begin; end; begin; end; begin; end", "0 2/3, 6 1/5, 7 1/9"),
        ([26], "2:53 6:53", "play 26 0", "0 2/5, 2 2/6, 6 2/5"),
        ([27], "6:53", "play 27 0; use 0 6", "0 2/5, 6 2/3"),
        ([], "0:28/2/1 2:28/2/9", "end; begin; end; begin", "0 2/5, 2 2/5"),
        ([], "0:29 6:53/4/5", "end; begin; end", "0 2/4, 6 4/3"),
        ([], "0:30 6:53 8:53", "!use 0 8; use 0 6", "0 2/5, 6 2/3, 8 2/5"),
        ([], "0:43/1/2 2:31/2/2 6:53 8:53", "end; begin; end", "6 2/4, 8 2/3, hand1 43"),
        ([], "0:32 6:53", "use 0 6; end; begin; end", "0 2/5, 6 2/3 disarmed"),
        ([33], "6:53/9/9", "play 33 0; use 0 6; end; begin; end", ""),
        ([], "0:34 2:53", "use 0 5", "2 2/5, 5 2/5"),
        ([35, 35], "6:53", "play 35 0; play 35 2", "0 5/5, 2 2/5, 6 2/5"),
        ([], "0:36/2/2 6:53 8:53 11:53/2/1", "end; begin; end", "6 2/2, 8 2/4, crystals1 323"),
        ([37], "2:54", "play 37 0; play 53 4; end; begin; end; begin", "0 3/6, 2 2/5, 4 2/5, crystals2 332"),
        ([], "0:38 2:38 6:53 8:53/1/5", "end; begin; end", "0 2/5, 2 2/4, 6 2/3, 8 1/3"),
        ([39], "6:53", "play 39 0; use 0 6; end; begin; end; begin; end; begin; end; begin; end; begin; end; begin; end", "0 2/5, 6 2/3"),
        ([], "0:40/2/3 6:53", "use 0 6", "6 2/2"),
        ([], "0:41 6:53", "end; begin; end; begin; play 53 2; end; begin; end", "0 2/3, 2 2/5, 6 2/1, crystals2 323"),
        ([42], "6:53 8:53 7:53", "play 42 5; use 5 2; end; begin; end; begin", "5 2/5, 6 2/4, 7 2/5, 8 2/4, crystals1 123, crystals2 332"),
        ([43], "2:6 4:53", "play 43 0", "0 1/5, 2 2/7, 4 2/5"),
        ([44], "6:53 7:53", "play 44 0", "0 2/5, 6 2/5 disarmed, 7 2/5"),
        ([45], "2:6 6:53 8:6", "play 45 0", "0 2/5, 2 2/5, 6 2/5 disarmed, 8 2/5"),
        ([], "0:46 6:4 8:5", "!use 0 8; use 0 6", "0 2/5, 6 2/5 disarmed, 8 2/5"),
        ([], "0:47 6:53", "end; begin; end", "0 2/3, 6 0/3"),
        ([48], "2:53 4:28 6:53 8:28", "play 48 0; use 0 2", "0 2/5, 4 2/5, 8 2/5"),
        ([], "0:49 2:53", "use 0 2", "0 2/4, 2 3/5"),
        ([], "0:50/2/1 6:53/2/9 8:53/2/3 10:53/2/3", "end; begin; end", "6 2/7"),
        ([], "0:51 2:53/1/5 8:53", "!use 0 8; use 0 2", "0 2/5, 2 1/5, 8 2/4"),
        ([52], "", "play 52 0; end; begin; end; begin", "0 2/9"),
        ([], "0:55 6:54 8:53", "use 0 6", "0 2/5, 6 2/5 held, 8 2/5"),
        ([56], "2:54 8:54", "play 56 0", "0 4/5, 2 2/5, 8 2/5"),
        ([], "0:57 6:53", "use 0 9", "0 2/5, 6 2/5, 9 locked"),
        ([58], "", "play 58 0; end; begin; end; begin", "0 4/5, crystals2 233"),
        ([59], "0:32 6:53 8:53", "play 59 2; !use 2 6; use 0 6; use 2 6", "0 2/5, 2 2/5, 8 2/5"),
        ([], "0:60 2:60 6:53 7:53", "end", "0 2/5, 2 2/5, 6 2/3, 7 2/3, crystals2 323"),
        ([61], "6:53", "play 61 0; use 0 0", "0 3/5, 6 2/5"),
        ([], "0:62/2/2 2:53 6:53 8:53", "end; begin; end", "2 2/2, 6 2/2, 8 2/2"),
        ([63], "2:53 4:54 6:53", "play 63 0", "0 2/9, 2 2/5, 4 2/5, 6 2/5"),
        ([64], "6:53/1/1 7:53/2/2 9:53/3/3 10:53/4/4", "play 64 0", "0 2/5, 6 2/2, 7 1/1, 8 3/3, 11 4/4"),
        ([66], "6:53/2/9", "play 66 0; use 0 6", "0 2/9, 6 2/5"),
        ([67], "0:53 2:53/2/1 6:53 8:53", "play 67 4; use 4 4; end; begin; end", "0 2/3, 4 2/6, 6 2/3, 8 2/3"),
        ([68], "0:53 2:53 6:53/3/5 8:53/1/5", "play 68 4; use 4 4; end; begin; end", "0 2/5, 2 2/5, 4 2/1, 6 3/3, 8 1/3"),
        ([], "0:69 6:53/2/30", "use 0 6; !play 53 2", "0 2/5, 6 2/10"),
        ([70], "2:53 6:53 8:54", "play 70 0; use 0 0 6", "2 2/5, 6 2/1, 8 2/5"),
        ([], "0:71 6:53", "end; begin; end", "6 2/3, hand1 71"),

        // Where skills and buffs meet.
        ([59], "0:32 6:38", "use 0 6; play 59 2; use 2 6", "0 2/5, 2 2/5"),
        ([59], "0:32 6:29", "use 0 6; play 59 2; use 2 6", "0 2/5, 2 2/5, 6 2/4 disarmed"),
        ([39, 59], "6:53", "play 39 0; use 0 6; play 59 2; use 2 6", "0 2/5, 2 2/5"),
        ([6], "6:32", "play 6 2; end; begin; !use 6 2", "2 2/5 immune, 6 2/5, crystals2 323"),
        ([33], "2:14 6:53", "play 33 0; use 0 6; use 2 0", "2 2/5, 6 2/5, hand1 33"),
        ([68], "0:4 2:53", "play 68 4; use 4 4; use 0 2", "0 2/5, 2 2/5, 4 2/4"),
        ([67], "0:62/2/1 2:4", "play 67 4; use 4 0; use 2 0", "2 2/4, 4 2/4"),
        ([54], "0:54 6:55/0/5", "end; begin; use 6 0; end; begin; !play 54 0", "0 2/5 held, 6 0/3"),
        ([53], "6:57", "end; begin; use 6 2; end; begin; !play 53 2; end; begin", "6 2/5"),
    ];

    [Fact]
    public void Every_skill_does_what_its_card_says()
    {
        var wrong = new List<string>();
        foreach (var (hand, board, steps, state) in Cases)
        {
            var arena = Arena.With(board, hand).Play(steps, checksRefusals: true);
            if (arena.State != state) wrong.Add($"[{string.Join(",", hand)}] \"{board}\" \"{steps}\"\n      {arena.State}");
        }
        Assert.True(wrong.Count == 0, string.Join("\n", wrong));
    }

    [Fact]
    public void The_skill_without_a_card_counts_the_other_ice_cards()
    {
        var arena = Arena.With("0:53 2:54 4:63 6:53");
        new SKill65(arena.Server.Board[0].Card!).Trigger();
        Assert.Equal("0 6/5, 2 2/5, 4 2/5, 6 2/5", arena.State);
    }
}
