using NetMsg.App;
using NetMsg.Mail;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

partial class Player
{
    public Mail Mail { get; } = new();
}

/// <summary>The system's mails, loaded page by page, newest first. A newer mail has a higher id.</summary>
public sealed class Mail() : ServerModule(ModuleEnum.Mail)
{
    const int _mailPageNum = 15, Day = 86400;

    readonly List<MailInfo> _mailInfos = new(_mailPageNum);

    /// <summary>How far mails that arrived after the first page have pushed the loaded ones down the server's list.</summary>
    int _pageShift;

    /// <summary>Shown as the red dot of the settings app.</summary>
    public bool HasUnreadMail
    {
        get;
        set
        {
            field = value;
            if (value) Notifier.Dispatch(NotifierEventType.NewMailReceive);
            Notifier.SetNotice(value, AppType.SIMSet);
        }
    }

    public int MailInfoCount => _mailInfos.Count;

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        if (msg is NoticeHasUnReadMailQ) HasUnreadMail = true;
    }

    /// <summary>Loads the next page, or the first one afresh if the offset is 0. Returns true if more pages may follow.</summary>
    /// <param name="offset">The number of mails that the caller already shows.</param>
    public async CoroutineTask<bool> RefreshMailAsync(int offset)
    {
        if (offset == 0)
        {
            _mailInfos.Clear();
            _pageShift = 0;
        }
        // What a skin gives depends on those that the player has.
        await Player.Current.Card.SyncSkinInfo();
        if (offset != _mailInfos.Count) return true;

        var page = await GetPageAsync(offset + _pageShift);
        foreach (var mail in page)
        {
            if (_mailInfos is [.., var oldest] && mail.MailId >= oldest.MailId) _pageShift++;
            else _mailInfos.Add(mail);
        }
        return page.Count == _mailPageNum;
    }

    public MailInfo? GetMailInfoByIndex(int index) => _mailInfos.ElementAtOrDefault(index);

    public bool IsAnyRewardGeted() => _mailInfos.Exists(mail => mail.Geted);

    public bool IsAnyRewardNotGeted() => _mailInfos.Exists(mail => !mail.Geted);

    /// <summary>Clears the red dot, here and on the server.</summary>
    public void NoticeMailHasRead()
    {
        HasUnreadMail = false;
        Gate.Send(new ReadMailQ());
    }

    /// <summary>Returns false, and grants nothing, if the mail was already collected or is no longer in the list.</summary>
    public bool PickUpMailReward(MailInfo mail)
    {
        if (mail.Geted || !_mailInfos.Contains(mail)) return false;
        Gate.Send(new GetMailRewardQ(mail.MailId));
        Grant(mail);
        return true;
    }

    /// <summary>
    /// Collects every mail on the server, including those that aren't loaded yet or arrive meanwhile. Returns the rewards, which have been
    /// booked.
    /// </summary>
    public async CoroutineTask<List<CompoundRewardWrapper>> PickUpAllMailReward()
    {
        // The server doesn't report what it grants, so the client has to know beforehand which mails are waiting.
        bool hasMore = true;
        while (hasMore) hasMore = await RefreshMailAsync(_mailInfos.Count);

        Gate.Send(new GetAllMailRewardQ());
        var collected = _mailInfos.FindAll(mail => !mail.Geted);
        collected.ForEach(Grant);

        // A newer mail is marked as collected exactly if it reached the server before that request did.
        var arrivals = await GetArrivalsAsync(newestId: _mailInfos.FirstOrDefault()?.MailId ?? 0);
        _mailInfos.InsertRange(0, arrivals);
        var collectedArrivals = arrivals.FindAll(mail => mail.Geted);
        collectedArrivals.ForEach(Grant);
        return [.. collected.Concat(collectedArrivals).SelectMany(RewardsOf)];
    }

    /// <summary>The attachments of a mail, in the order in which they are granted and shown.</summary>
    public static CompoundRewardWrapper[] RewardsOf(MailInfo mail) => JsonRecords.Read<CompoundRewardWrapper[]>(mail.Reward) ?? [];

    /// <summary>Deletes all collected mails, loaded or not.</summary>
    public void DeleteMailInBatches()
    {
        _mailInfos.RemoveAll(mail => mail.Geted);
        // Some of the newer mails may go too. A shift that is too small corrects itself; one that is too large would skip a mail.
        _pageShift = 0;
        Gate.Send(new BatchDeleteQ());
    }

    /// <summary>Drops the expired mails, as the server does: those with a reward stay until it has been collected.</summary>
    public override void DayRefresh()
    {
        int days = Player.Current.Cfg<SetCfg>().RemainDays;
        _mailInfos.RemoveAll(mail => mail.Geted && Gate.ServerTime - mail.CreateTime >= days * Day);
    }

    static async CoroutineTask<List<MailInfo>> GetPageAsync(int start) => (await Gate.SendAsync(new GetMailQ(start, _mailPageNum))).Mails;

    /// <summary>Fetches the mails that are newer than this one, newest first.</summary>
    static async CoroutineTask<List<MailInfo>> GetArrivalsAsync(int newestId)
    {
        List<MailInfo> fetched = [];
        for (bool hasMore = true; hasMore;)
        {
            var page = await GetPageAsync(fetched.Count);
            fetched.AddRange(page);
            hasMore = page.Count == _mailPageNum && IsArrival(page[^1]);
        }
        return [.. fetched.Where(IsArrival).DistinctBy(mail => mail.MailId).OrderByDescending(mail => mail.MailId)];

        bool IsArrival(MailInfo mail) => mail.MailId > newestId;
    }

    static void Grant(MailInfo mail)
    {
        var player = Player.Current;
        mail.Geted = true;
        mail.Reward = player.Cfg<DuelDanCfgs>().ReplaceOwnedSkins(mail.Reward, player.Card.OwnsSkin);
        foreach (var reward in RewardsOf(mail)) player.AddReward(reward);
    }
}
