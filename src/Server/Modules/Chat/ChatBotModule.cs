using NetMsg.Phone;

namespace Kelvarin.Server;

/// <summary>What bots still owe a player. It is stored, because a bot may not come online before the player has left.</summary>
sealed partial class PlayerBotTasks
{
    [Stored] public List<BotTask> Tasks = [];
}

/// <param name="BotId">Who acts.</param>
/// <param name="Due">The server's time in seconds.</param>
/// <param name="Line">The line to write; empty if the task is to answer an invitation.</param>
/// <param name="InviteId">The invitation to accept, or 0.</param>
[Stored]
readonly partial record struct BotTask(long BotId, int Due, string Line, int InviteId);

/// <summary>The bots as friends: they answer lines and invitations when they are online, and now and then make the first move.</summary>
sealed partial class ChatBotModule : Module
{
    const int Minute = 60, Hour = 3600;

    /// <summary>A friend writes first only after this silence: not into a running conversation, nor twice in an evening.</summary>
    const int SilenceBeforeOpener = 12 * Hour;

    /// <summary>Rows of the bots that a new player finds. At any hour, one of the friends is online.</summary>
    static readonly int[] FirstFriends = [1, 6, 17, 30], FirstRequests = [12, 3];

    /// <summary>How long a short line is taken to be about the conversation's last topic.</summary>
    const int SubjectLife = 3 * Minute;

    /// <summary>The same for all urgent answers, so that they keep their order.</summary>
    const int UrgentDelay = 1;

    /// <summary>The last topic of each conversation: by player and bot, by 0 and room, or by player and 0 in the diary's street.</summary>
    readonly Dictionary<(long PlayerId, long OtherId), (Topic Topic, int Time, bool IsAsked)> _subjects = [];

    /// <summary>The times of each online player's next events, so that an idle tick reads no stored state.</summary>
    readonly Dictionary<long, Agenda> _agendas = [];

    sealed class Agenda
    {
        public int Login, Task, RoomTalk, FirstMove;
    }

    TextDecks Decks => World.State.Get<TextDecks>(0);
    FriendLineModule FriendLines => World.Module<FriendLineModule>();
    InviteModule Invites => World.Module<InviteModule>();
    RoomModule Rooms => World.Module<RoomModule>();

    /// <summary>Nobody stays away for more than a day.</summary>
    public override void LimitWaits(Player player)
    {
        var tasks = player.Get<PlayerBotTasks>().Tasks;
        for (int i = 0; i < tasks.Count; i++)
        {
            int due = tasks[i].Due;
            if (new Cooldown(24 * Hour).Limit(ref due, World.Now)) tasks[i] = tasks[i] with { Due = World.Now };
        }
        _agendas[player.Id] = new() { Login = World.Now, RoomTalk = In(40, 90), FirstMove = In(6 * Minute, 12 * Minute) };
    }

    public override void OnFirstLogin(Player player)
    {
        var friends = FirstFriends.Select(row => Bots.All[row - 1]).ToList();
        player.Get<PlayerPhone>().Friends.AddRange(friends.Select(bot => bot.Id));
        foreach (int row in FirstRequests) Invites.Record(Bots.All[row - 1].Id, player.Id, roomId: 0);
        FriendLines.Keep(player, friends[0].Id, new("新邻居你好！我是小满，就住你隔壁。", World.Now - 3 * Minute));
        FriendLines.Keep(player, friends[0].Id, new("有不懂的，翻翻「玩法图鉴」～", World.Now - 2 * Minute));
        // Somebody who is there to answer.
        if (friends.Find(World.IsOnline) is { } awake && awake != friends[0])
            FriendLines.Keep(player, awake.Id, new(Draw(awake, Topic.NewFriend), World.Now - Minute));
    }

    /// <summary>Lines that fell due while the player was away become offline lines.</summary>
    public override void OnBeforeLogin(Player player)
    {
        foreach (var task in TakeDue(player, task => task.InviteId == 0))
            if (IsFriend(player, task.BotId)) FriendLines.Keep(player, task.BotId, new(task.Line, task.Due));
    }

    public override void OnLogout(Player player) => _agendas.Remove(player.Id);

    public override void OnTick(Player player)
    {
        if (!_agendas.TryGetValue(player.Id, out var agenda)) return;
        int now = World.Now;
        if (now >= agenda.Task)
        {
            foreach (var task in TakeDue(player, _ => true)) Run(player, task);
            agenda.Task = player.Get<PlayerBotTasks>().Tasks.Min(task => (int?)task.Due) ?? int.MaxValue;
        }
        if (now >= agenda.RoomTalk)
        {
            // The rooms calm down as the evening goes on, so that the talks last for a week.
            agenda.RoomTalk = In(3 * Minute, 7 * Minute) + Math.Min((now - agenda.Login) / 5, 20 * Minute);
            TalkInSomeRoom(player);
        }
        if (now >= agenda.FirstMove)
        {
            agenda.FirstMove = In(15 * Minute, 30 * Minute);
            MakeFirstMove(player);
        }
    }

    /// <summary>The player has written to a bot. Several lines in a row get one answer, to the last that wants one.</summary>
    public void OnLine(Player player, Bot bot, string text)
    {
        var intent = Hear((player.Id, bot.Id), text);
        var tasks = player.Get<PlayerBotTasks>().Tasks;
        bool IsAnswer(BotTask task) => task.BotId == bot.Id && task.InviteId == 0;
        bool isUrgentPending = tasks.Exists(task => IsAnswer(task) && BotTexts.IsOutOfCharacter(task.Line));
        if (!intent.IsUrgent && (isUrgentPending || (!intent.NeedsAnswer && tasks.Exists(IsAnswer)))) return;

        string answer = Answer(bot, intent, text);
        tasks.RemoveAll(task => IsAnswer(task) && (task.Line == answer || !BotTexts.IsOutOfCharacter(task.Line)));
        // Nobody has to wait for the bot's hours after a cry for help or bad news.
        int start = intent.IsGrave ? World.Now : WhenOnline(bot);
        Schedule(player, new(bot.Id, start + (intent.IsUrgent ? UrgentDelay : TypingTime(answer)), answer, 0));
    }

    public void OnInvited(Player inviter, Bot bot, int inviteId) =>
        Schedule(inviter, new(bot.Id, WhenOnline(bot) + World.Random.Next(3, 8), "", inviteId));

    public void OnBefriended(Player player, Bot bot)
    {
        string hello = Draw(bot, Topic.NewFriend);
        Schedule(player, new(bot.Id, WhenOnline(bot) + 2 + TypingTime(hello), hello, 0));
    }

    void Schedule(Player player, BotTask task)
    {
        player.Get<PlayerBotTasks>().Tasks.Add(task);
        _agendas.GetValueOrDefault(player.Id)?.Task = 0;
    }

    List<BotTask> TakeDue(Player player, Predicate<BotTask> match)
    {
        var tasks = player.Get<PlayerBotTasks>().Tasks;
        var due = tasks.Where(task => task.Due <= World.Now && match(task)).OrderBy(task => task.Due).ToList();
        tasks.RemoveAll(due.Contains);
        return due;
    }

    void Run(Player player, BotTask task)
    {
        if (task.InviteId == 0)
        {
            if (IsFriend(player, task.BotId)) Write(player, task.BotId, task.Line);
            return;
        }
        if (player.Get<PlayerInvites>().Invites.Find(invite => invite.Id == task.InviteId) is not { } sent) return;
        Invites.TellInviter(player.Id, sent.Id, sent.RoomId == 0 ? Befriend(player, task.BotId) : Enter(sent.RoomId, task.BotId));
    }

    bool Befriend(Player player, long botId) =>
        World.Module<PhoneModule>().Link(player.Id, botId) is AddContactReqResult.Success or AddContactReqResult.Already;

    /// <summary>An online bot writes, asks to be friends, invites the player to a room or drops into the player's own.</summary>
    void MakeFirstMove(Player player)
    {
        if (Pick(Bots.All.Where(World.IsOnline)) is not { } bot || World.Module<PhoneModule>().Blocks(player.Id, bot.Id)) return;
        var friends = player.Get<PlayerPhone>().Friends.Select(Bots.Find).OfType<Bot>().Where(World.IsOnline).ToList();
        var friend = Pick(friends);
        bool hasUnanswered = player.Get<PlayerInvites>().Invites.Exists(invite => !invite.IsInviter);
        switch (World.Random.Next(6))
        {
            case 0 or 1 when !hasUnanswered && !IsFriend(player, bot.Id) && !World.Module<PhoneModule>().IsFull(player):
                Invites.Send(bot.Id, player.Id, roomId: 0);
                break;
            case 2 when !hasUnanswered && friend is not null && Rooms.HasRoomFor(player):
                if (Pick(Rooms.OpenToAll().Where(room => room.Members.Contains(friend.Id) && !room.Members.Contains(player.Id))) is { } to)
                    Invites.Send(friend.Id, player.Id, to.Id);
                break;
            case 3 when Rooms.JoinedBy(player).Find(room => room.Owner == player.Id) is { Members.Count: < 15 } own:
                Enter(own.Id, bot.Id);
                break;
            default:
                var lastLines = player.Get<PlayerChat>().LastLines;
                if (Pick(friends.Where(other => HasPassed(SilenceBeforeOpener, lastLines.GetValueOrDefault(other.Id)))) is { } quiet)
                    Write(player, quiet.Id, Draw(quiet, Topic.Opener));
                break;
        }
    }

    /// <summary>Whether the line is older than this. A line from the future was written while the clock was ahead.</summary>
    bool HasPassed(int seconds, DatedText line) => Math.Abs(World.Now - line.Time) > seconds;

    void Write(Player player, long botId, string text)
    {
        FriendLines.Deliver(player, botId, new(text, World.Now));
        OnSaid((player.Id, botId), text);
    }

    /// <summary>What a player's line means in this conversation.</summary>
    public Intent Hear((long PlayerId, long OtherId) conversation, string text)
    {
        bool isRecent = _subjects.TryGetValue(conversation, out var last) && Math.Abs(World.Now - last.Time) <= SubjectLife;
        var intent = isRecent ? Intent.Of(text, last.Topic, last.IsAsked) : Intent.Of(text);
        if (intent.HasSubject) _subjects[conversation] = (intent.Topic, World.Now, false);
        // After something that the bot doesn't understand, "what now?" is about that.
        else if (intent.Topic == Topic.Unsure) _subjects.Remove(conversation);
        else if (isRecent) _subjects[conversation] = last with { IsAsked = false };
        return intent;
    }

    /// <summary>After a bot's question, the player's next line may be a short answer.</summary>
    void OnSaid((long PlayerId, long OtherId) conversation, string text)
    {
        if (Intent.Asked(text) is not Topic.Unsure and var subject) _subjects[conversation] = (subject, World.Now, true);
    }

    /// <summary>An emoji is answered with itself, unless it follows on a cry for help or bad news.</summary>
    string Answer(Bot bot, Intent intent, string text) =>
        !intent.IsGrave && Table<ChatEmojiCfgs>().Table.Any(emoji => text == "#" + emoji.Picture)
            ? text
            : Draw(bot, BotTexts.Answerable(bot.Temperament, intent));

    string Draw(Bot bot, Topic topic) => Draw(bot, new Intent(topic));

    string Draw(Bot bot, Intent intent)
    {
        string deck = $"{bot.Temperament}.{intent.Topic}";
        if (intent.Form != Form.Statement) deck += $".{intent.Form}";
        return Decks.Draw(World.Random, deck, BotTexts.LinesOf(bot.Temperament, intent));
    }

    /// <summary>Now, or the time at which the bot next comes online.</summary>
    int WhenOnline(Bot bot) => World.IsOnline(bot) ? World.Now : (int)bot.NextArrival(World.Clock.GetLocalNow()).ToUnixTimeSeconds();

    int In(int minSeconds, int maxSeconds) => World.Now + World.Random.Next(minSeconds, maxSeconds + 1);

    /// <summary>Seconds to read a line and type this answer.</summary>
    int TypingTime(string answer) => World.Random.Next(1, 3) + answer.Length / 6;

    static bool IsFriend(Player player, long botId) => player.Get<PlayerPhone>().Friends.Contains(botId);

    T? Pick<T>(IEnumerable<T> choices) where T : class => World.Random.Shuffled(choices).FirstOrDefault();
}
