namespace Kelvarin.Game;

public sealed class Chat : ServerModule
{
    /// <summary>
    /// Where the player stands in a character's conversation; <c>null</c> if it hasn't begun. A placeholder: none has begun yet.
    /// </summary>
    public async CoroutineTask<NpcInfo?> GetNpcChatInfos(int npcId) => null;
}
