namespace Kelvarin.Game;

/// <summary>The countdowns of rooms.</summary>
public static class RoomLifeText
{
    static StringCfg Texts => Helper.getCfg<StringCfg>(ChatManager.Instance);

    /// <summary>The time left, for a row of a list; never negative.</summary>
    public static string Short(int secondsLeft) => Format(Texts.RoomMissTimer, secondsLeft);

    /// <summary>The time left, for the settings pages; never negative.</summary>
    public static string Long(int secondsLeft) => Format(Texts.RoomMissTimer2, secondsLeft);

    /// <summary>A routine that reports the seconds left once a second, down to 0.</summary>
    /// <param name="end">The server time at which the countdown ends; it may change meanwhile.</param>
    public static IEnumerator<Wait> CountDown(Func<int> end, Action<int> show)
    {
        while (true)
        {
            int left = Math.Max(0, end() - Gate.ServerTime);
            show(left);
            if (left == 0) yield break;
            yield return Wait.RealSeconds(1);
        }
    }

    static string Format(string format, int secondsLeft)
    {
        var left = TimeSpan.FromSeconds(Math.Max(0, secondsLeft));
        return string.Format(format, (int)left.TotalHours, left);
    }
}
