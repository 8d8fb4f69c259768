using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class LogTests : CoreWorld
{
    [Theory]
    [InlineData(LogType.Error, true, "Crimson RED")]
    [InlineData(LogType.Assert, true, "Crimson MediumVioletRed RED")]
    [InlineData(LogType.Warning, true, "Crimson MediumVioletRed Orange RED")]
    [InlineData(LogType.Log, true, "Crimson MediumVioletRed Orange Black RED")]
    [InlineData(LogType.Exception, true, "RED")]
    [InlineData(LogType.Log, false, "")]
    public void The_days_file_gets_a_line_for_what_passes_the_level(LogType level, bool enabled, string colors)
    {
        var folder = Directory.CreateTempSubdirectory("kelvarin");
        var logger = new GameLogger(folder.FullName, new ManualTime(new(2024, 3, 7, 9, 5, 3, TimeSpan.FromHours(8))));
        (logger.filterLogType, logger.logEnabled) = (level, enabled);
        foreach (var type in Enum.GetValues<LogType>()) logger.Log(type, "tag", "<a>");
        logger.Close();
        string written = File.ReadAllText(Path.Combine(folder.FullName, "log", "2024-3-7.html"));
        folder.Delete(recursive: true);
        Assert.Equal(string.Concat(colors.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(color => $"<p>09-05-03:<b><font color=\"{color}\">tag:&lt;a&gt;</font></b><pre></pre></p>\n")), written);
    }
}
