using Kelvarin.Data;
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

    [Fact]
    public void The_loggers_own_methods_put_the_context_where_the_stack_trace_belongs()
    {
        var folder = Directory.CreateTempSubdirectory("kelvarin");
        Assert.Equal("", GameLogger.GetPreviousDayLoggerName(folder.FullName));
        var logger = new GameLogger(folder.FullName, Time);
        var context = new SceneObject("egg");
        logger.LogWarning("net", "slow", context);
        logger.LogError("net", "gone");
        logger.LogFormat(LogType.Log, context, "{0} of {1}", 1, 2);
        logger.LogException(new IOException("full"));
        logger.Close();
        var day = Time.GetLocalNow();
        string[] lines = File.ReadAllLines(Path.Combine(folder.FullName, "log", $"{day.Year}-{day.Month}-{day.Day}.html"));
        var yesterday = DateTime.Now.AddDays(-1);
        Assert.EndsWith($"{yesterday.Year}-{yesterday.Month}-{yesterday.Day}.html", GameLogger.GetPreviousDayLoggerName(folder.FullName));
        folder.Delete(recursive: true);
        string[] ends =
        [
            $"\"Orange\">net:slow</font></b><pre>{context}</pre></p>",
            "\"Crimson\">net:gone</font></b><pre></pre></p>",
            $"\"Black\">1 of 2</font></b><pre>{context}</pre></p>",
            "\"RED\">System.IO.IOException: full</font></b><pre></pre></p>",
        ];
        Assert.All(lines.Zip(ends), pair => Assert.EndsWith(pair.Second, pair.First));
        Assert.Equal(ends.Length, lines.Length);
    }

    [Fact]
    public void A_separate_page_holds_what_one_thread_logs_for_a_while()
    {
        string? file = null, page = null;
        using (TempFileLogger.Begin(withTrace: true, Open)) { }
        Assert.Null(file);
        using (TempFileLogger.Begin(withTrace: false, Open))
        {
            Data.Log.Warning("<here>");
            var other = new Thread(() => Data.Log.Warning("elsewhere"));
            other.Start();
            other.Join();
        }
        Data.Log.Warning("later");
        File.Delete(file!);
        Assert.Matches("^<p>[0-9:]{8}: <b><font color=\"Orange\"><pre>&lt;here&gt;</pre></font></b></p>\\s*$", page);

        bool Open(string path)
        {
            (file, page) = (path, File.ReadAllText(path));
            return true;
        }
    }
}
