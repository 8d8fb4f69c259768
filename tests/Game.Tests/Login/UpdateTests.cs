using Script.UI.Login;
using Script.UI.Login.Bulletin;

namespace Kelvarin.Game.Tests;

public sealed class UpdateTests
{
    [Theory]
    [InlineData(900, 5_000_000, "900B", "5000000B")]
    [InlineData(2000, 5_000_000, "2.0KB", "4882.8KB")]
    [InlineData(1_048_577, 5_000_000, "1.00MB", "4.77MB")]
    public void Both_sizes_have_the_unit_of_what_has_come(long received, long total, string first, string second) =>
        Assert.Equal((first, second), (CheckUpdate.GetUnitShow(received, received), CheckUpdate.GetUnitShow(received, total)));

    [Theory]
    [InlineData(-1, 5, 4)]
    [InlineData(5, 5, 0)]
    [InlineData(-11, 5, 4)]
    public void Pictures_go_round(int at, int count, int shown) => Assert.Equal(shown, BulletinTopArea.Mod(at, count));
}
