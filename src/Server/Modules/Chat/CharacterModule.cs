using System.Runtime.InteropServices;
using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>Where the player's talks with the story's characters stand, by character.</summary>
sealed partial class PlayerCharacters
{
    [Stored] public Dictionary<int, CharacterTalk> Talks = [];

    /// <summary>Gifts that characters have given. Replaying a talk repeats its gift, but the player gets it only once.</summary>
    [Stored] public HashSet<int> Received = [];

    /// <summary>The story's next talks, oldest first. Each waits until its character's present talk is over.</summary>
    [Stored] public List<WaitingStep> Steps = [];
}

/// <summary>A talk that waits for the player.</summary>
/// <param name="Rings">The character still has to call because of it.</param>
/// <param name="Time">When the story came to it, in server seconds.</param>
[Stored]
readonly partial record struct WaitingStep(int NpcId, string Tree, int NodeId, bool Rings, int Time)
{
    public StoryStep ToMessage() => new(NpcId, Tree, NodeId, Rings, Time);
}

sealed partial class CharacterTalk
{
    /// <summary>The dialogue graph and the node in it.</summary>
    [Stored] public string Tree = "";
    [Stored] public int NodeId;

    /// <summary>Until then the character is away, in server seconds.</summary>
    [Stored] public int OfflineTime;

    /// <summary>The reply chosen at each choice of this graph.</summary>
    [Stored] public Dictionary<int, int> Choices = [];

    /// <summary>When the character was added or the talk last moved on, in server seconds.</summary>
    [Stored] public int Time;
    [Stored] public bool HasBegun;

    /// <summary>The talk has come from the queue, which earlier versions lacked.</summary>
    [Stored] public bool IsTakenUp;

    public ChatNpcInfo ToMessage(int npcId) =>
        new(npcId, Tree, NodeId, OfflineTime, [.. Choices.Select(choice => choice.Key << 16 | choice.Value)]);
}

/// <summary>
/// Talks with the story's characters, in chats and calls. The client walks their graphs; this stores where it stands, for the next login,
/// and which talks come next.
/// </summary>
sealed class CharacterModule : Module
{
    /// <summary>More than any graph has.</summary>
    const int MaxChoices = 500, MaxTreeName = 64;

    /// <summary>No graph sends a character away for longer.</summary>
    static readonly Cooldown _longestAbsence = new(24 * 3600);

    /// <summary>Adds who can be called, and whom the guides have introduced. Both also for players who existed before them.</summary>
    public override void OnBeforeLogin(Player player)
    {
        var characters = Table<NpcCfgs>();
        foreach (var npc in characters.Npcs.Values.Where(npc => npc.Type == NpcType.Phone)) Add(player, npc);
        if (player.Role.HasSeen(GuideNameEnum.AddFriend)) Add(player, characters.FirstFriend);
        QueueFormerCalls(player);
    }

    /// <summary>Earlier versions had no queue and put a caller's talk at its beginning before the phone rang.</summary>
    void QueueFormerCalls(Player player)
    {
        var steps = player.Get<PlayerCharacters>().Steps;
        int count = 0;
        foreach (var next in Table<ChatProcessCheckCfgs>().Table.SelectMany(row => row.Operations.OfType<ModifyProcess>()))
        {
            if (Table<NpcCfgs>()[next.NpcId] is not { Type: NpcType.Phone } npc) continue;
            if (Find(player, npc.Id) is not { IsTakenUp: false } talk || (talk.Tree, talk.NodeId) != (next.Tree, next.NodeId)) continue;
            steps.Insert(count++, new(npc.Id, next.Tree, next.NodeId, Rings: true, World.Now));
            MoveTo(talk, npc.Tree, npc.NodeId);
        }
    }

    /// <summary>Whoever went away while the clock was ahead is back. Nobody stays on top of the list until that day.</summary>
    public override void LimitWaits(Player player)
    {
        var characters = player.Get<PlayerCharacters>();
        foreach (var talk in characters.Talks.Values)
        {
            if (_longestAbsence.Limit(ref talk.OfflineTime, World.Now)) talk.OfflineTime = World.Now;
            talk.Time = WrongClock.Correct(talk.Time, World.Now);
        }
        foreach (ref var step in CollectionsMarshal.AsSpan(characters.Steps))
            step = step with { Time = WrongClock.Correct(step.Time, World.Now) };
    }

    public override void OnLogin(Player player) => PushSteps(player, player.Get<PlayerCharacters>().Steps);

    public GetNpcChatInfoP GetTalks(Player player, GetNpcChatInfoQ _) =>
        new([.. player.Get<PlayerCharacters>().Talks.Select(entry => entry.Value.ToMessage(entry.Key))]);

    /// <summary>The list entries of characters who chat. Callers have none.</summary>
    public IEnumerable<RecentContactInfo> GetContacts(Player player) =>
        from entry in player.Get<PlayerCharacters>().Talks
        let npc = Table<NpcCfgs>()[entry.Key]
        where npc?.Type == NpcType.Chat
        select new RecentContactInfo(RecentContactType.Npc, npc.Id, entry.Value.Time, entry.Value.HasBegun ? "" : npc.LastMsg);

    public void Add(Player player, AddNpcQ request)
    {
        if (Table<NpcCfgs>()[request.NpcId] is { Type: NpcType.Chat or NpcType.Phone } npc) Add(player, npc);
    }

    public void SetTree(Player player, SyncChatNpcTreeQ request)
    {
        if (request.Tree.Length > MaxTreeName || Find(player, request.NpcId) is not { } talk) return;
        MoveTo(talk, request.Tree, nodeId: 0);
    }

    public void SetNumber(Player player, SyncChatNpcNumQ request)
    {
        if (request.Value < 0 || Find(player, request.NpcId) is not { } talk) return;
        (talk.Time, talk.HasBegun) = (World.Now, true);
        switch (request.Type)
        {
            case SyncChatNpcNumType.NodeId:
                talk.NodeId = request.Value;
                break;
            case SyncChatNpcNumType.OfflineTime:
                talk.OfflineTime = request.Value;
                break;
            case SyncChatNpcNumType.Choice when talk.Choices.Count < MaxChoices:
                talk.Choices.TryAdd(request.Value >> 16, request.Value & 1);
                break;
        }
    }

    /// <summary>
    /// Queues the talks of a row of <see cref="ChatProcessCheckCfgs"/>, if the player has come far enough for it. One that already waits
    /// isn't queued again.
    /// </summary>
    public void Continue(Player player, int checkId)
    {
        if (Table<ChatProcessCheckCfgs>()[checkId] is not { } row || !row.Checks.All(check => Holds(player, check))) return;
        var callers = row.Operations.OfType<CallPhone>().Select(call => call.NpcId).ToHashSet();
        var steps = player.Get<PlayerCharacters>().Steps;
        List<WaitingStep> added = [.. row.Operations.OfType<ModifyProcess>()
            .Where(next => !steps.Exists(step => step.Tree == next.Tree))
            .Select(next => new WaitingStep(next.NpcId, next.Tree, next.NodeId, callers.Contains(next.NpcId), World.Now))];
        steps.AddRange(added);
        PushSteps(player, added);
    }

    static bool Holds(Player player, IChatCheck check) => check switch
    {
        CheckSystemLevel required => player.Get<PlayerApps>().SystemLevel >= required.SystemLevel,
        CheckProcess place => Find(player, place.NpcId) is { } talk && (talk.Tree, talk.NodeId) == (place.Tree, place.NodeId),
        _ => true,
    };

    public void BeginStep(Player player, BeginStoryStepQ request)
    {
        var steps = player.Get<PlayerCharacters>().Steps;
        int next = steps.FindIndex(step => step.NpcId == request.NpcId);
        if (next < 0 || Find(player, request.NpcId) is not { } talk) return;
        MoveTo(talk, steps[next].Tree, steps[next].NodeId);
        talk.IsTakenUp = true;
        steps.RemoveAt(next);
        SetRinging(player, request.NpcId, false);
    }

    /// <summary>Whoever has more to tell calls again.</summary>
    public void EndCall(Player player, EndNpcCallQ request)
    {
        if (Table<NpcCfgs>()[request.NpcId] is not { Type: NpcType.Phone } npc || Find(player, npc.Id) is not { } talk) return;
        MoveTo(talk, npc.Tree, npc.NodeId);
        SetRinging(player, npc.Id, true);
        Continue(player, request.CheckId);
    }

    /// <summary>Whether a character still has to call because of the talks that wait.</summary>
    public static void SetRinging(Player player, int npcId, bool rings)
    {
        foreach (ref var step in CollectionsMarshal.AsSpan(player.Get<PlayerCharacters>().Steps))
            if (step.NpcId == npcId) step = step with { Rings = rings };
    }

    /// <summary>The callers whose story call waits or was cut short.</summary>
    public HashSet<long> GetUnheardCallers(Player player) =>
    [
        .. from npc in Table<NpcCfgs>().Npcs.Values
           where npc.Type == NpcType.Phone && Find(player, npc.Id) is { } talk
               && (talk.Tree != npc.Tree || player.Get<PlayerCharacters>().Steps.Exists(step => step.NpcId == npc.Id))
           select npc.Id,
    ];

    static void PushSteps(Player player, List<WaitingStep> steps)
    {
        if (steps.Count > 0) player.Push(new StoryStepsP([.. steps.Select(step => step.ToMessage())]));
    }

    public void TakeGift(Player player, SendGiftToNpcQ request) => player.Get<PlayerWishMissions>().Gifts.Remove(request.GiftId);

    public void GiveGift(Player player, NpcSendGiftQ request)
    {
        if (Table<GiftItemCfg>()[request.GiftId] is null || !player.Get<PlayerCharacters>().Received.Add(request.GiftId)) return;
        player.Get<PlayerWishMissions>().Gifts.Add(request.GiftId);
    }

    [Command("moves a character's talk to a node of a dialogue graph; the player sees it after the next login")]
    public void Talk(Player player, int npcId, string tree, int nodeId)
    {
        if (Table<NpcCfgs>()[npcId] is not { } npc) return;
        Add(player, npc);
        MoveTo(Find(player, npcId)!, tree, nodeId);
    }

    static CharacterTalk? Find(Player player, int npcId) => player.Get<PlayerCharacters>().Talks.GetValueOrDefault(npcId);

    void Add(Player player, NpcConfig npc) =>
        player.Get<PlayerCharacters>().Talks.TryAdd(npc.Id, new() { Tree = npc.Tree, NodeId = npc.NodeId, Time = World.Now });

    void MoveTo(CharacterTalk talk, string tree, int nodeId)
    {
        (talk.Tree, talk.NodeId, talk.OfflineTime, talk.Time, talk.HasBegun, talk.IsTakenUp) = (tree, nodeId, 0, World.Now, true, false);
        talk.Choices.Clear();
    }
}
