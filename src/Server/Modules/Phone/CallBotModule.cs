using System.Runtime.InteropServices;
using NetMsg.Phone;

namespace Kelvarin.Server;

/// <summary>
/// The bots on the phone. They pick up after a few seconds and ring the player now and then. With a friend they hum, since they have no
/// words; with a stranger they play the quiz.
/// </summary>
sealed class CallBotModule : Module
{
    const int Minute = 60;

    /// <summary>Seconds of silence after which a bot hangs up.</summary>
    const int Patience = 45;

    /// <summary>Each bot's next move in its call.</summary>
    readonly Dictionary<Call, (int Due, Action Move)> _moves = [];

    /// <summary>Calls in which the bot is in the middle of a voice message.</summary>
    readonly HashSet<Call> _speaking = [];

    /// <summary>By player: when a bot next rings.</summary>
    readonly Dictionary<long, int> _nextRing = [];

    CallModule Calls => World.Module<CallModule>();
    float TurnSeconds => Table<PhoneCfg>().LightningRoundInterval;

    public override void LimitWaits(Player player) => _nextRing[player.Id] = In(20 * Minute, 40 * Minute);
    public override void OnLogout(Player player) => _nextRing.Remove(player.Id);

    public override void OnTick(Player player)
    {
        int late = World.Now - _nextRing.GetValueOrDefault(player.Id, int.MaxValue);
        if (late < 0) return;
        _nextRing[player.Id] = In(45 * Minute, 90 * Minute);
        // After a minute the machine has slept, and the phone shouldn't ring as soon as it wakes.
        if (late > Minute || !player.Role.Idle || Calls.IsInCall(player.Id)) return;
        var free = Bots.All.Where(bot => World.FindProfile(bot.Id) is { IsOnline: true, IsIdle: true } && !Calls.IsInCall(bot.Id)
            && CallModule.Accepts(player, bot.Id) && !World.Module<PhoneModule>().Blocks(player.Id, bot.Id));
        if (World.Random.Shuffled(free) is [var caller, ..]) Calls.Ring(caller.Id, player.Id);
    }

    public override void OnWorldTick()
    {
        foreach (var (call, (due, move)) in _moves.ToList())
        {
            if (World.Now < due && Calls.IsRunning(call)) continue;
            _moves.Remove(call);
            _speaking.Remove(call);
            if (Calls.IsRunning(call)) move();
        }
    }

    public void OnRinging(Call call)
    {
        if (Bots.Find(call.CalleeId) is not null) Next(call, 2, 5, () => Calls.Answer(call.CalleeId, call.Id, accept: true));
    }

    /// <summary>The call has been answered, or a question of the quiz has.</summary>
    public void OnAnswered(Call call)
    {
        if (BotIn(call) is not { } bot) return;
        if (!PlaysQuiz(call, bot)) Next(call, 1, 2, () => Speak(call, bot));
        else if (call.CallerId == bot.Id) Next(call, 2, 5, () => AskSomething(call));
        else WaitFor(call);
    }

    public void OnQuestion(Call call)
    {
        if (Bots.Find(call.CalleeId) is null) return;
        int answers = Table<QAndACfgs>()[call.OpenQuestion]!.Answers.Length;
        Next(call, 2, Math.Max(2, (int)TurnSeconds / 2), () => Calls.AnswerQuestion(call, World.Random.Next(answers)));
    }

    /// <summary>The player has ended a voice message. During the quiz, or while it speaks itself, the bot says nothing to it.</summary>
    public void OnSpoken(Call call)
    {
        if (BotIn(call) is { } bot && !PlaysQuiz(call, bot) && !_speaking.Contains(call)) Next(call, 1, 3, () => Speak(call, bot));
    }

    /// <summary>Strangers play the quiz before they talk.</summary>
    bool PlaysQuiz(Call call, Bot bot)
    {
        bool isFriend = World.FindOnline(call.OtherSide(bot.Id))?.Get<PlayerPhone>().Friends.Contains(bot.Id) ?? false;
        return !isFriend && (call.OpenQuestion != 0 || call.Asked.Count < Table<PhoneCfg>().LightningRoundTimes);
    }

    void AskSomething(Call call)
    {
        WaitFor(call);
        var fresh = Enumerable.Range(1, Table<QAndACfgs>().Length).Except(call.Asked);
        if (World.Random.Shuffled(fresh) is [var question, ..]) Calls.Ask(call, question);
    }

    void Speak(Call call, Bot bot)
    {
        if (World.FindOnline(call.OtherSide(bot.Id)) is not { } listener) return;
        short[] samples = HummedVoice.Speak(World.Random, bot.Index);
        listener.Push(new NoticeSpeakP());
        _speaking.Add(call);
        int seconds = samples.Length / VoiceMessage.Frequency;
        Next(call, seconds, seconds + 1, () =>
        {
            foreach (byte[] piece in MemoryMarshal.AsBytes(samples.AsSpan()).ToArray().Chunk(VoiceMessage.PieceSize))
                listener.Push(new NoticeVoiceInfoP(piece));
            listener.Push(new NoticeVoiceInfoP([]));
            WaitFor(call);
        });
    }

    /// <summary>Hangs up if the player does nothing more.</summary>
    void WaitFor(Call call) => Next(call, Patience, Patience, () => Calls.HangUp(BotIn(call)!.Id));

    void Next(Call call, int minSeconds, int maxSeconds, Action move) => _moves[call] = (In(minSeconds, maxSeconds), move);

    static Bot? BotIn(Call call) => Bots.Find(call.CallerId) ?? Bots.Find(call.CalleeId);

    int In(int minSeconds, int maxSeconds) => World.Now + World.Random.Next(minSeconds, maxSeconds + 1);

    [Command("makes a bot call the player, after ending the calls that they are in")]
    public void Ring(Player player, string bot)
    {
        long caller = ChatBotModule.Named(bot).Id;
        Calls.Leave(player.Id);
        Calls.Leave(caller);
        Calls.Ring(caller, player.Id);
    }
}
