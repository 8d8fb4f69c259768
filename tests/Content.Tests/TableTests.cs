/*
 * Puts one mistake at a time into a copy of the game's tables and checks that exactly one problem
 * is told, at the right place. The constructor copies the tables from the build output into a
 * temporary folder, a test edits or deletes a file there, and Check then opens a workspace and
 * gathers the problems. The edit has to come before Check, and the copied tables must be free of
 * problems themselves, or Single fails.
 */
namespace Kelvarin.Content.Tests;

/// <summary>The game's own tables, each time with one mistake.</summary>
public sealed class TableTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("tables").FullName;

    public TableTests()
    {
        string from = Path.Combine(AppContext.BaseDirectory, "tables");
        foreach (string file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
        {
            string to = Path.Combine(_folder, "tables", Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(to)!);
            File.Copy(file, to);
        }
    }

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>
    /// The replaced text must match the tables to the letter and the place names a line in them, so
    /// editing a table can require a change here.
    /// </summary>
    [Theory]
    [InlineData("FoodCfgs.json", "\"Id\": 3,", "\"Id\": 2,", "tables/FoodCfgs.json:5", "Id 2 stands twice")]
    [InlineData("StringCfg.Chat.json", "剩余{0}小时", "剩余小时", "tables/StringCfg.Chat.json:12", "lacks {0}")]
    [InlineData("PlayerCfg.json", "\"StaminaMax\": 200", "\"StaminaMax\": \"viel\"", "tables/PlayerCfg.json:5", "a whole number")]
    [InlineData("PlayerCfg.json", "\"StaminaMax\"", "\"StaminMax\"", "tables/PlayerCfg.json:5", "StaminaMax")]
    [InlineData("SetCfg.json", "\"$type\": \"BuyHeadCfg\", \"GainType\": \"Buy\", \"HeadId\": 13",
        "\"$type\": \"BuyHeadCfg\", \"GainType\": \"Buy\", \"HeadId\": 99", "tables/SetCfg.json:10", "no head 99")]
    [InlineData("FoodCfgs.json", "{\"Id\": 3,", "null, {\"Id\": 3,", "tables/FoodCfgs.json:5", "can't be null")]
    [InlineData("GateCfg.json", "\"HeartTime\": 30,", "\"HeartTime\": 30 }", "tables/GateCfg.json:3", "invalid JSON")]
    public void A_mistake_is_told_with_its_line(string file, string right, string wrong, string place, string hint)
    {
        string path = Path.Combine(_folder, "tables", file), text = File.ReadAllText(path);
        // Without this, a text no longer in the table would give index -1 and fail in the slice
        // with a far less helpful message.
        Assert.Contains(right, text);
        int at = text.IndexOf(right, StringComparison.Ordinal);
        // Only the first occurrence is replaced, so the text must be long enough to hit the
        // intended entry. None of the replacements adds a line break, so line numbers stay valid.
        File.WriteAllText(path, text[..at] + wrong + text[(at + right.Length)..]);
        var problem = Assert.Single(Check());
        Assert.Equal(place, problem.Location.ToString());
        Assert.Contains(hint, problem.Message);
    }

    [Fact]
    public void A_missing_table_is_told_even_if_no_other_one_needs_it()
    {
        File.Delete(Path.Combine(_folder, "tables", "GateCfg.json"));
        // Only the file is compared, as a table that doesn't exist has no line to point to.
        Assert.Equal("tables/GateCfg.json", Assert.Single(Check()).Location.File);
    }

    IEnumerable<Problem> Check()
    {
        var workspace = new Workspace(new ContentFolder(_folder));
        // The value is dropped because reading the property is the point: it brings up the table's
        // own problems even if no rule uses that table. The rules that compare tables come
        // afterwards.
        foreach (var table in workspace.Assets.All.OfType<TableAsset>()) _ = table.Table;
        TableRules.Check(workspace);
        return workspace.Problems.All;
    }
}
