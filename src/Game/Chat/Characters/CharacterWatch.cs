namespace Kelvarin.Game;

/// <summary>Part of the home page: lets the story's characters call as soon as the phone is free.</summary>
public sealed partial class CharacterWatch : Component
{
    const float Interval = 1;

    /// <summary>The timer runs on while other screens hide the page.</summary>
    protected override void OnWake() => this.AddTimer(Interval, Ring, cycle: true);

    static void Ring()
    {
        if (Player.Instance is { LastIdle: true, Chat.NextCaller: { } npcId } && !GuideManager.IsGuiding) PhoneCallInPanel.NpcCallIn(npcId);
    }
}
