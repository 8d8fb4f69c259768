namespace Kelvarin.Game.Tests;

public sealed class PageLayoutTests
{
    static byte[] Stored(params int[]?[] pages) => DatabaseHelper.Serialize(new PageLayout { Pages = pages.ToList()! });

    public static TheoryData<string, byte[]?, string> Layouts => new()
    {
        { "first start", null, "fresh" },
        { "as it was left", Stored([4, 3], [0, 1, 2]), "4 3 | 0 1 2" },
        { "apps that are gone or never were", Stored([4, 77], [-1, 1, int.MaxValue], [5, 2]), "4 0 | 0 1 0 | 0 2 0; left 3" },
        { "one app in several places", Stored([1, 1], [1, 2, 2]), "1 0 | 0 2 0; left 3 4" },
        { "more apps than the page has places", Stored([1, 2, 3, 4], []), "1 2 | 0 0 0; left 3 4" },
        { "no bytes", [], "fresh" },
        { "something else", DatabaseHelper.Serialize(new PlayerPersistent()), "fresh" },
        { "no list", DatabaseHelper.Serialize(new PageLayout { Pages = null! }), "fresh" },
        { "no page", Stored([1, 2], null), "fresh" },
        { "only the dock", Stored([1, 2]), "fresh" },
        { "pages without end", Stored([.. Enumerable.Repeat<int[]>([], 10_000)]), "fresh" },
    };

    [Theory, MemberData(nameof(Layouts))]
    public void Every_app_has_one_place_whatever_was_stored(string what, byte[]? stored, string expected)
    {
        HashSet<int> installed = [1, 2, 3, 4];
        string found = "fresh";
        if (PageLayout.Read(stored) is { } layout)
        {
            found = string.Join(" | ", layout.Pages.Select((page, i) => Show(i == 0 ? 2 : 3, page)));
            if (installed.Count > 0) found += $"; left {string.Join(' ', installed.Order())}";
        }
        Assert.True(expected == found, $"{what}: {found}");

        string Show(int places, int[] page)
        {
            var shown = new int[places];
            foreach (var (place, id) in PageLayout.Fill(places, page, installed)) shown[place] = id;
            return string.Join(' ', shown);
        }
    }

    [Fact]
    public void Damaged_bytes_never_stop_the_phone()
    {
        byte[] whole = Stored([4, 3], [0, 1, 2]);
        for (int at = 0; at < whole.Length; at++)
        {
            PageLayout.Read(whole[..at]);
            foreach (byte damage in (byte[])[1, 0x80, 0xFF])
            {
                byte[] damaged = [.. whole];
                damaged[at] ^= damage;
                PageLayout.Read(damaged);
            }
        }
    }
}
