namespace Kelvarin.Game;

/// <summary>
/// Part of the home page: lets the story's characters call as soon as the phone is free, and tells the player who is back in the chat app.
/// </summary>
public sealed partial class CharacterWatch : Component
{
    const float Interval = 1;

    /// <summary>The timer runs on while other screens hide the page.</summary>
    protected override void OnWake() => this.AddTimer(Interval, Look, cycle: true);

    static void Look()
    {
        if (Player.Instance is not { IsInitialized: true } player || Gate.IsLeaving) return;
        player.Chat.AnnounceCharacters();
        if (player.LastIdle && !GuideManager.IsGuiding && player.Chat.NextCaller is { } npcId) PhoneCallInPanel.NpcCallIn(npcId);
    }
}
