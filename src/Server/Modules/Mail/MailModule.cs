using NetMsg.Mail;
using Script.AOT.Jsons;

namespace Kelvarin.Server;

/// <summary>System mails and their rewards.</summary>
sealed class MailModule : Module
{
    const int MaxPerRequest = 15, MaxMails = 200, Day = 86400;

    /// <summary>How the protocol represents "no rewards".</summary>
    const string Nothing = "[]";

    static readonly MailTemplate[] _welcome = EmbeddedTable.Read<MailTemplate>("WelcomeMails");

    /// <summary>One mail for each day of the week, starting on Monday.</summary>
    static readonly MailTemplate[] _daily = EmbeddedTable.Read<MailTemplate>("DailyMails");

    public override void OnFirstLogin(Player player)
    {
        foreach (var letter in _welcome.Reverse()) Put(player, letter);
    }

    public override void OnLogin(Player player)
    {
        Expire(player);
        if (player.Get<MailBox>().Mails.Exists(mail => !mail.IsRead)) player.Push(new NoticeHasUnReadMailQ());
    }

    public override void OnNewDay(Player player)
    {
        Expire(player);
        Send(player, _daily[World.Today % _daily.Length]);
    }

    public void Send(Player player, MailTemplate letter)
    {
        Put(player, letter);
        player.Push(new NoticeHasUnReadMailQ());
    }

    void Put(Player player, MailTemplate letter)
    {
        var box = player.Get<MailBox>();
        box.Mails.Add(new()
        {
            Id = ++box.LastId,
            Title = letter.Title,
            Content = letter.Content,
            Rewards = letter.Rewards.Length == 0 ? Nothing : JsonRecords.Write(letter.Rewards),
            IsCollected = letter.Rewards.Length == 0,
            Time = World.Now,
        });
        // A full box never drops a waiting reward: the client may be collecting it right now.
        var oldestCollected = box.Mails.Find(mail => mail.IsCollected && mail.Id != box.LastId);
        if (box.Mails.Count > MaxMails && oldestCollected is not null) box.Mails.Remove(oldestCollected);
    }

    [Command("sends a mail")]
    public void Write(Player player, string title, string text) => Send(player, new(title, text, []));

    [Command("sends a number of mails, each with this reward")]
    public void Parcels(Player player, int count, RewardType kind, int amount, int id)
    {
        CompoundRewardWrapper[] rewards = [new() { RTValue = (int)kind, Args = [id], Amount = amount }];
        for (int i = 0; i < count; i++) Put(player, new($"第{player.Get<MailBox>().LastId + 1}号包裹", "你的包裹到了，请查收。", rewards));
        player.Push(new NoticeHasUnReadMailQ());
    }

    /// <summary>A reward waits for as long as it takes, so that a clock that was wrong for a moment can't cost it.</summary>
    void Expire(Player player) =>
        player.Get<MailBox>().Mails.RemoveAll(mail => mail.IsCollected && World.Now - mail.Time >= Table<SetCfg>().RemainDays * Day);

    /// <summary>Returns one page of mails, newest first.</summary>
    public GetMailP GetPage(Player player, GetMailQ request) =>
        new([.. player.Get<MailBox>().Mails
            .AsEnumerable()
            .Reverse()
            .Skip(Math.Max(0, request.Start))
            .Take(Math.Clamp(request.Limit, 0, MaxPerRequest))
            .Select(mail => new MailInfo(mail.Id, mail.Title, mail.Content, mail.Rewards, mail.IsCollected, mail.IsRead, mail.Time))]);

    public void Read(Player player, ReadMailQ _)
    {
        foreach (var mail in player.Get<MailBox>().Mails) mail.IsRead = true;
    }

    public void Collect(Player player, GetMailRewardQ request)
    {
        if (player.Get<MailBox>().Mails.Find(mail => mail.Id == request.MailId) is { } mail) Collect(player, mail);
    }

    public void CollectAll(Player player, GetAllMailRewardQ _)
    {
        foreach (var mail in player.Get<MailBox>().Mails) Collect(player, mail);
    }

    void Collect(Player player, Mail mail)
    {
        if (mail.IsCollected) return;
        mail.IsCollected = true;
        mail.Rewards = Table<DuelDanCfgs>().ReplaceOwnedSkins(mail.Rewards, player.Get<PlayerCards>().Skins.Contains);
        foreach (var reward in JsonRecords.Read<CompoundRewardWrapper[]>(mail.Rewards) ?? [])
            World.Grant(player, new(reward.Type, [.. reward.Args ?? []], reward.Amount));
    }

    public void DeleteCollected(Player player, BatchDeleteQ _) => player.Get<MailBox>().Mails.RemoveAll(mail => mail.IsCollected);
}
