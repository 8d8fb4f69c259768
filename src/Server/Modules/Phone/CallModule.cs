using NetMsg.Phone;
using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>
/// Calls between players, bots included: it rings, connects, relays what both sides do and logs the call. Calls aren't stored, because a
/// restart of the server cuts every connection anyway.
/// </summary>
sealed class CallModule : Module
{
    const int RingingSeconds = 30, MaxPage = 50;

    /// <summary>By the id of each of the two sides.</summary>
    readonly Dictionary<long, Call> _calls = [];
    int _lastId;

    CallBotModule BotsOnThePhone => World.Module<CallBotModule>();
    CharacterModule Characters => World.Module<CharacterModule>();

    public bool IsInCall(long playerId) => _calls.ContainsKey(playerId);

    /// <summary>The first page is always the newest, even if the client's clock is behind, and has all story calls that wait.</summary>
    public GetPhoneRecordsP GetLog(Player player, GetPhoneRecordsQ request)
    {
        var log = player.Get<PlayerCallLog>();
        int count = Math.Clamp(request.Number, 0, MaxPage);
        var page = request.Offset == 0
            ? log.GetFirstPage(count, Characters.GetUnheardCallers(player))
            : log.Calls.Where(call => call.Time <= request.Time).Skip(request.Offset).Take(count);
        return new([.. page.Select(call => call.ToMessage())]);
    }

    public CallPlayerP Place(Player player, CallPlayerQ request)
    {
        // Whoever dials while being rung didn't see the call come. If the two ring each other, the dialling screen picks up.
        if (_calls.TryGetValue(player.Id, out var ringing) && !ringing.IsAnswered && ringing.CalleeId == player.Id)
        {
            if (ringing.CallerId == request.PlayerId) return new(0, CallPlayerR.Busy);
            Refuse(ringing);
        }
        HangUp(player.Id);
        if (Refusal(player, request.PlayerId) is { } refusal) return new(0, refusal);
        return new(Ring(player.Id, request.PlayerId), CallPlayerR.Success);
    }

    CallPlayerR? Refusal(Player player, long targetId)
    {
        var contacts = World.Module<PhoneModule>();
        if (targetId == player.Id || World.FindProfile(targetId) is not { IsOnline: true } target) return CallPlayerR.Offline;
        if (contacts.Blocks(player.Id, targetId)) return CallPlayerR.TargetInBlackList;
        if (contacts.Blocks(targetId, player.Id)) return CallPlayerR.InBlackList;
        if (!Accepts(World.FindOnline(targetId), player.Id)) return CallPlayerR.TargetForbidden;
        return target.IsIdle && !IsInCall(targetId) ? null : CallPlayerR.Busy;
    }

    /// <summary>Whether the player's settings let this caller through. Bots answer everybody.</summary>
    public static bool Accepts(Player? player, long callerId) =>
        player?.Get<PlayerPhone>() is not { CallerSetup: CallerSetup.OnlyContacts } phone || phone.Friends.Contains(callerId);

    /// <summary>Starts a call between two sides that are free, and returns its id.</summary>
    public int Ring(long callerId, long calleeId)
    {
        var call = new Call(++_lastId, callerId, calleeId, World.Now);
        _calls[callerId] = _calls[calleeId] = call;
        Tell(calleeId, new NoticeCallP(call.Id, callerId));
        BotsOnThePhone.OnRinging(call);
        return call.Id;
    }

    public void Answer(Player player, ReplyCallQ request) => Answer(player.Id, request.CallId, request.Accept);

    public void Answer(long calleeId, int callId, bool accept)
    {
        if (!_calls.TryGetValue(calleeId, out var call) || call.Id != callId || call.CalleeId != calleeId || call.IsAnswered)
        {
            // The caller gave up at the same moment. Without this, the callee would sit in a dead conversation.
            if (accept && call is null) Tell(calleeId, new NoticeHangUpP());
            return;
        }
        if (!accept)
        {
            Refuse(call);
            return;
        }
        call.IsAnswered = true;
        Record(call, wasConnected: true);
        Tell(call.CallerId, new NoticeReplyCallP(call.Id, true));
        BotsOnThePhone.OnAnswered(call);
    }

    void Refuse(Call call)
    {
        Remove(call);
        Record(call, wasConnected: false);
        Tell(call.CallerId, new NoticeReplyCallP(call.Id, false));
    }

    /// <summary>
    /// Clients also send this when their call is long over. So it never ends a call that is only ringing at this player: that one is
    /// refused with <see cref="ReplyCallQ"/>.
    /// </summary>
    public void HangUp(Player player, HangUpQ _) => HangUp(player.Id);

    public void HangUp(long playerId)
    {
        if (!_calls.TryGetValue(playerId, out var call) || !call.IsAnswered && call.CalleeId == playerId) return;
        Remove(call);
        if (!call.IsAnswered) Record(call, wasConnected: false);
        Tell(call.OtherSide(playerId), new NoticeHangUpP());
    }

    /// <summary>Ends the call that somebody is in, ringing or not.</summary>
    public void Leave(long playerId)
    {
        if (!_calls.TryGetValue(playerId, out var call)) return;
        if (call.IsAnswered || call.CallerId == playerId) HangUp(playerId);
        else Refuse(call);
    }

    public override void OnLogout(Player player) => Leave(player.Id);

    /// <summary>A client rings for ever, so the server ends it.</summary>
    public override void OnWorldTick()
    {
        var missed = _calls.Values.Where(call => !call.IsAnswered && World.Now >= call.StartedAt + RingingSeconds);
        foreach (var call in missed.Distinct().ToList())
        {
            Tell(call.CalleeId, new NoticeHangUpP());
            Refuse(call);
        }
    }

    public void AskQuestion(Player player, AskQuestionQ request)
    {
        if (ConversationOf(player.Id) is { } call && call.CallerId == player.Id) Ask(call, request.QuestionId);
    }

    public void Ask(Call call, int questionId)
    {
        if (call.OpenQuestion != 0 || Table<QAndACfgs>()[questionId] is null) return;
        call.OpenQuestion = questionId;
        call.Asked.Add(questionId);
        Tell(call.CalleeId, new NoticeAskQuestionP(questionId));
        BotsOnThePhone.OnQuestion(call);
    }

    public void AnswerQuestion(Player player, AnswerQuestionQ request)
    {
        if (ConversationOf(player.Id) is { } call && call.CalleeId == player.Id) AnswerQuestion(call, request.Choose);
    }

    public void AnswerQuestion(Call call, int choice)
    {
        if (Table<QAndACfgs>()[call.OpenQuestion] is not { } question || choice < 0 || choice >= question.Answers.Length) return;
        call.OpenQuestion = 0;
        Tell(call.CallerId, new NoticeAnswerP(choice));
        BotsOnThePhone.OnAnswered(call);
    }

    public void BeginSpeaking(Player player, BeginSpeakQ _)
    {
        if (ConversationOf(player.Id) is { } call) Tell(call.OtherSide(player.Id), new NoticeSpeakP());
    }

    public void Speak(Player player, VoiceInfoQ request)
    {
        var piece = request.Info.Data.AsSpan(request.Info.Offset, request.Info.Used);
        if (piece.Length > VoiceMessage.PieceSize || ConversationOf(player.Id) is not { } call) return;
        Tell(call.OtherSide(player.Id), new NoticeVoiceInfoP(piece.ToArray()));
        if (piece.IsEmpty) BotsOnThePhone.OnSpoken(call);
    }

    /// <summary>The answered call that this player is in.</summary>
    Call? ConversationOf(long playerId) => _calls.TryGetValue(playerId, out var call) && call.IsAnswered ? call : null;

    public bool IsRunning(Call call) => _calls.GetValueOrDefault(call.CallerId) == call;

    void Remove(Call call)
    {
        _calls.Remove(call.CallerId);
        _calls.Remove(call.CalleeId);
    }

    void Record(Call call, bool wasConnected)
    {
        Record(call.CallerId, new(call.Id, IsCaller: true, call.CalleeId, World.Now, wasConnected));
        Record(call.CalleeId, new(call.Id, IsCaller: false, call.CallerId, World.Now, wasConnected));
    }

    /// <summary>A player who has just left gets the line too.</summary>
    void Record(long playerId, LoggedCall call)
    {
        if (World.FindPlayer(playerId) is { } player) Record(player, call);
    }

    void Record(Player player, LoggedCall call)
    {
        player.Get<PlayerCallLog>().Add(call, Characters.GetUnheardCallers(player));
        if (call.WasConnected) World.Module<SettingModule>().CountAchievement(player, AchievementType.CallTimes);
    }

    /// <summary>The client itself decides when a story character rings. Whoever was refused waits until the player calls back.</summary>
    public void AnswerCharacter(Player player, ReplyNpcCallQ request)
    {
        if (Table<NpcCfgs>()[request.NpcId] is null) return;
        CharacterModule.SetRinging(player, request.NpcId, false);
        Record(player, new(0, IsCaller: false, request.NpcId, World.Now, request.Accept));
    }

    void Tell(long playerId, IIdUnPackable message) => World.FindOnline(playerId)?.Push(message);
}
