using NetMsg.Chat;

namespace Kelvarin.Game;

// The queue of the story: talks that wait until their character's present one is over. The server appends to it; all other changes are made
// here and there alike.
partial class Chat
{
    readonly List<StoryStep> _steps = [];

    /// <summary>Whoever has waited the longest to call the player; <c>null</c> if nobody does.</summary>
    public int? NextCaller => _steps.Find(step => step.Rings)?.NpcId;

    /// <summary>Whether talks of this character wait. Allocates nothing, since it is asked every second.</summary>
    public bool HasStep(int npcId)
    {
        foreach (var step in _steps)
            if (step.NpcId == npcId) return true;
        return false;
    }

    /// <summary>Moves a character's talk to the oldest one that waits. Returns false if there is none.</summary>
    public bool BeginStep(NpcInfo talk)
    {
        if (_steps.Find(step => step.NpcId == talk.NpcId) is not { } next) return false;
        talk.MoveTo(next.Tree, next.NodeId);
        _steps.Remove(next);
        SetRinging(talk.NpcId, false);
        Gate.Send(new BeginStoryStepQ(talk.NpcId));
        return true;
    }

    /// <summary>
    /// What a call with a character is about, whoever dials: the story call that was cut short, or the oldest one that waits, or else what
    /// one always hears at that number. Returns <c>null</c> if nobody has it.
    /// </summary>
    public async CoroutineTask<NpcInfo?> TakeUpCallAsync(int npcId)
    {
        var talk = await GetNpcChatInfos(npcId);
        if (talk is not null && talk.Tree == Player.Current.Cfg<NpcCfgs>()[npcId]?.Tree) BeginStep(talk);
        return talk;
    }

    /// <summary>Whoever has more to tell calls again.</summary>
    /// <param name="checkId">The row of <see cref="ChatProcessCheckCfgs"/> that follows; 0 for none.</param>
    public void EndCall(NpcInfo talk, int checkId)
    {
        if (Player.Current.Cfg<NpcCfgs>()[talk.NpcId] is { } npc) talk.MoveTo(npc.Tree, npc.NodeId);
        SetRinging(talk.NpcId, true);
        Gate.Send(new EndNpcCallQ(talk.NpcId, checkId));
    }

    /// <summary>Whether a character still has to call because of the talks that wait.</summary>
    public void SetRinging(int npcId, bool rings)
    {
        foreach (var step in _steps)
            if (step.NpcId == npcId) step.Rings = rings;
    }
}
