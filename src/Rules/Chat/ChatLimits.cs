namespace Kelvarin.Rules;

/// <summary>The longest texts that the server accepts, in UTF-16 code units. Input fields use the same limits.</summary>
public static class ChatLimits
{
    public const int Line = 200, Post = 140, Barrage = 20;

    /// <summary>The most offline lines in one reply: so many of the greatest length fit into a frame.</summary>
    public const int OfflinePage = 100;
}
