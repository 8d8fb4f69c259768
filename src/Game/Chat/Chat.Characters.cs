using Kelvarin.Game.NpcChat;
using NetMsg.App;
using NetMsg.Chat;

namespace Kelvarin.Game;

public sealed partial class Chat
{
    readonly Dictionary<int, NpcInfo> _chatNpcs = [];

    /// <summary>Who has moved up in the list because of news that the player hasn't read yet.</summary>
    readonly HashSet<long> _announced = [];

    /// <summary>The graphs of the talks, because <see cref="AnnounceCharacters"/> asks for their nodes every second.</summary>
    readonly Dictionary<string, DialogueTree> _graphs = [];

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

    /// <summary>
    /// Whether a character is back from an absence, has something new to tell, or would go on as soon as the player looks: because the talk
    /// hasn't begun, or was left in the middle.
    /// </summary>
    bool HasNews(long npcId) =>
        _chatNpcs.GetValueOrDefault((int)npcId) is { } talk
        && talk.OfflineTime <= Gate.ServerTime
        && (talk.OfflineTime != 0 || HasStep(talk.NpcId) || NodeOf(talk) is { WaitsForPlayer: false });

    INpcChatNode? NodeOf(NpcInfo talk)
    {
        if (!_graphs.TryGetValue(talk.Tree, out var graph))
        {
            // A damaged file is reported once, not every second.
            _graphs[talk.Tree] = new();
            _graphs[talk.Tree] = graph = Player.Current.LoadDialogue(talk.Tree);
        }
        return graph.Item(graph.Resume(talk.NodeId)) as INpcChatNode;
    }

    int TimeOfNews(NpcInfo talk) => talk.OfflineTime != 0 ? talk.OfflineTime : _steps.Find(step => step.NpcId == talk.NpcId)?.Time ?? 0;

    /// <summary>Whether a character is neither away nor at rest.</summary>
    public bool IsOnline(long npcId) =>
        HasNews(npcId)
        || _chatNpcs.GetValueOrDefault((int)npcId) is { } talk
        && talk.OfflineTime <= Gate.ServerTime
        && NodeOf(talk) is not Idle;

    /// <summary>Shows the app's red dot while a character has news, and moves up in the list who has some since the last time.</summary>
    public void AnnounceCharacters()
    {
        bool hasNews = false;
        foreach (var contact in _recentContactInfos)
        {
            if (contact.Type != RecentContactType.Npc || ChattingTypeId == ConversationOf(contact)) continue;
            if (!HasNews(contact.Id))
            {
                _announced.Remove(contact.Id);
                continue;
            }
            hasNews = true;
            if (!_announced.Add(contact.Id)) continue;
            contact.Time = Math.Max(contact.Time, TimeOfNews(_chatNpcs[(int)contact.Id]));
            Notifier.Dispatch(NotifierEventType.NewChatInfo);
        }
        if (hasNews != Notifier.CheckNotice(AppType.Chat, ChatNotice.Character))
            Notifier.SetNotice(hasNews, AppType.Chat, ChatNotice.Character);
    }
}
