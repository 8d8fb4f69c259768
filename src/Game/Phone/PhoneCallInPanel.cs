namespace Kelvarin.Game;

/// <summary>A placeholder for the screen of an incoming call.</summary>
public static class PhoneCallInPanel
{
    /// <summary>Offers another player's call.</summary>
    public static void CallIn(long callerId, int callId) { }

    /// <summary>Makes a story character call the player.</summary>
    public static void NpcCallIn(int npcId) { }
}
