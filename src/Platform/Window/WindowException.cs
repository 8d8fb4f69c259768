namespace Kelvarin.Platform;

/// <summary>The system gives no window or no drawing. The message tells the player why and what to do.</summary>
public sealed class WindowException(string message) : Exception(message);
