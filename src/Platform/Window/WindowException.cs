namespace Kelvarin.Platform;

/// <summary>The window or its graphics context could not be created. The message tells the player why and what to do.</summary>
public sealed class WindowException(string message) : Exception(message);
