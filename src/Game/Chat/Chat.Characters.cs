using NetMsg.Chat;

namespace Kelvarin.Game;

public sealed partial class Chat
{
    readonly Dictionary<int, NpcInfo> _chatNpcs = [];

    /// <summary>Where the player stands in a character's talk; <c>null</c> if the server knows of none.</summary>
    public async CoroutineTask<NpcInfo?> GetNpcChatInfos(int npcId)
    {
        if (_chatNpcs.TryGetValue(npcId, out var known)) return known;
        var reply = await Gate.SendAsync(new GetNpcChatInfoQ(), block: true);
        // Another request may have been answered meanwhile, and its copy may have moved on.
        if (!_chatNpcs.ContainsKey(npcId) && reply.Infos.Find(info => info.NpcId == npcId) is { } info) _chatNpcs[npcId] = new(info);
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

    /// <summary>Whether a character's talk stands exactly there.</summary>
    public async CoroutineTask<bool> IsAtAsync(CheckProcess place) =>
        await GetNpcChatInfos(place.NpcId) is { } npc && npc.Tree == place.Tree && npc.NodeId == place.NodeId;

    /// <summary>Moves the talks that a story step names, as far as they exist. Returns who calls next, or <c>null</c>.</summary>
    public async CoroutineTask<CallPhone?> ApplyAsync(ChatProcessCheckCfg story)
    {
        foreach (var move in story.Operations.OfType<ModifyProcess>())
        {
            if (await GetNpcChatInfos(move.NpcId) is not { } npc) continue;
            npc.Tree = move.Tree;
            npc.NodeId = move.NodeId;
        }
        return story.Operations.OfType<CallPhone>().FirstOrDefault();
    }
}
