namespace Kelvarin.Engine;

/// <summary>A time provider that advances only on request, for reproducible tests, screenshots and recordings.</summary>
public sealed class ManualTime(DateTimeOffset? start = null) : TimeProvider
{
    readonly DateTimeOffset _start = start ?? new DateTimeOffset(2026, 12, 26, 21, 47, 0, TimeSpan.FromHours(8));
    TimeSpan _passed, _skipped;

    /// <summary>
    /// Seven in the evening, by the machine's time zone. Tests and scripts whose services run beside them start then, so that no result
    /// depends on the date or the hour.
    /// </summary>
    public static DateTimeOffset Evening { get; } = new(new DateTime(2026, 12, 26, 19, 0, 0));

    public void Advance(double seconds) => _passed += TimeSpan.FromSeconds(seconds);

    /// <summary>Advances only the date and time, as while a computer sleeps. Negative seconds set the clock back.</summary>
    public void Skip(double seconds) => _skipped += TimeSpan.FromSeconds(seconds);

    public override DateTimeOffset GetUtcNow() => (_start + _passed + _skipped).ToUniversalTime();
    public override long GetTimestamp() => _passed.Ticks;
    public override long TimestampFrequency => TimeSpan.TicksPerSecond;
    public override TimeZoneInfo LocalTimeZone { get; } =
        TimeZoneInfo.CreateCustomTimeZone(
            "game", (start ?? new DateTimeOffset(2026, 1, 1, 0, 0, 0, TimeSpan.FromHours(8))).Offset, "game", "game");
}
