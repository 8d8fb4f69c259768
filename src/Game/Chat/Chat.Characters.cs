using Kelvarin.Game.NpcChat;
using NetMsg.Chat;

namespace Kelvarin.Game;

public sealed partial class Chat
{
    readonly Dictionary<int, NpcInfo> _chatNpcs = [];

    /// <summary>Who has raised the app's red dot and still has news.</summary>
    readonly HashSet<long> _announced = [];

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

    /// <summary>Whether a character is back from an absence, or has something new to tell.</summary>
    bool HasNews(long npcId) =>
        _chatNpcs.GetValueOrDefault((int)npcId) is { } talk
        && talk.OfflineTime <= Gate.ServerTime
        && (talk.OfflineTime != 0 || HasStep(talk.NpcId));

    int TimeOfNews(NpcInfo talk) => talk.OfflineTime != 0 ? talk.OfflineTime : _steps.Find(step => step.NpcId == talk.NpcId)?.Time ?? 0;

    /// <summary>Whether a character is neither away nor at rest.</summary>
    public bool IsOnline(long npcId, IAssetRoot assets) =>
        HasNews(npcId)
        || _chatNpcs.GetValueOrDefault((int)npcId) is { } talk
        && talk.OfflineTime <= Gate.ServerTime
        && DialogueTree.Load(talk.Tree, assets).Item(talk.NodeId) is not Idle;

    /// <summary>Raises the red dots for the characters who have had news since the last time.</summary>
    public void AnnounceCharacters()
    {
        foreach (var contact in _recentContactInfos)
        {
            if (contact.Type != RecentContactType.Npc) continue;
            if (!HasNews(contact.Id)) _announced.Remove(contact.Id);
            else if (ChattingTypeId != ConversationOf(contact) && _announced.Add(contact.Id))
            {
                contact.Time = Math.Max(contact.Time, TimeOfNews(_chatNpcs[(int)contact.Id]));
                Notifier.Dispatch(NotifierEventType.NewChatInfo);
                RaiseNotice(contact.Type);
            }
        }
    }
}
