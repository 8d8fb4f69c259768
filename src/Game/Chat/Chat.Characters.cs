using NetMsg.Chat;

namespace Kelvarin.Game;

public sealed partial class Chat
{
    readonly Dictionary<int, NpcInfo> _chatNpcs = [];

    /// <summary>Where the player stands in a character's talk; <c>null</c> if the server knows of none.</summary>
    public async CoroutineTask<NpcInfo?> GetNpcChatInfos(int npcId)
    {
        if (!_chatNpcs.ContainsKey(npcId)) await Gate.SendAsync(new GetNpcChatInfoQ(), block: true);
        return _chatNpcs.GetValueOrDefault(npcId);
    }

    /// <summary>Makes a story character a contact. One whom the server already knows stays where the talk is.</summary>
    public async CoroutineTask AddNpcChatInfo(NpcConfig npc)
    {
        if (await GetNpcChatInfos(npc.Id) is null) BeginNpcChat(npc);
    }

    /// <summary>Returns the talk with a character whom the server doesn't know yet.</summary>
    public NpcInfo BeginNpcChat(NpcConfig npc)
    {
        if (_chatNpcs.TryGetValue(npc.Id, out var known)) return known;
        AddRecentContact(npc);
        Gate.Send(new AddNpcQ(npc.Id));
        return _chatNpcs[npc.Id] = new(npc);
    }
}
