using NetMsg.App;
using NetMsg.Mail;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>The system's mails, loaded page by page, the newest first.</summary>
public sealed class Mail : ServerModule
{
    const int _mailPageNum = 15, Day = 86400;

    readonly List<MailInfo> _mailInfos = new(_mailPageNum);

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

    public override void Dispatch(IUnPackable msg)
    {
        if (msg is NoticeHasUnReadMailQ) HasUnreadMail = true;
    }

    /// <summary>Loads the page after the mails that are shown; from 0 on everything anew. True when more may follow.</summary>
    public async CoroutineTask<bool> RefreshMailAsync(int offset)
    {
        if (offset == 0) _mailInfos.Clear();
        if (offset != _mailInfos.Count) return true;
        var page = (await Gate.SendAsync(new GetMailQ(offset, _mailPageNum))).Mails;
        // A mail that came meanwhile has moved the others on.
        _mailInfos.AddRange(page.Where(mail => !_mailInfos.Exists(known => known.MailId == mail.MailId)));
        return page.Count == _mailPageNum;
    }

    public MailInfo? GetMailInfoByIndex(int index) => index < _mailInfos.Count ? _mailInfos[index] : null;

    public bool IsAnyRewardGeted() => _mailInfos.Exists(mail => mail.Geted);

    public bool IsAnyRewardNotGeted() => _mailInfos.Exists(mail => !mail.Geted);

    /// <summary>The player looks at the mails.</summary>
    public void NoticeMailHasRead()
    {
        HasUnreadMail = false;
        Gate.Send(new ReadMailQ());
    }

    public void PickUpMailReward(MailInfo mail)
    {
        if (mail.Geted) return;
        Gate.Send(new GetMailRewardQ(mail.MailId));
        Book(mail);
    }

    /// <summary>Also what is in mails that were not loaded yet, or have come since.</summary>
    public async CoroutineTask PickUpAllMailReward()
    {
        int loaded = 0;
        while (await RefreshMailAsync(loaded) && _mailInfos.Count > loaded) loaded = _mailInfos.Count;
        Gate.Send(new GetAllMailRewardQ());
        foreach (var mail in _mailInfos)
            if (!mail.Geted) Book(mail);
    }

    static void Book(MailInfo mail)
    {
        mail.Geted = true;
        foreach (var reward in JsonRecords.Read<CompoundRewardWrapper[]>(mail.Reward) ?? []) Player.Current.AddReward(reward);
    }

    public void DeleteMailInBatches()
    {
        _mailInfos.RemoveAll(mail => mail.Geted);
        Gate.Send(new BatchDeleteQ());
    }

    /// <summary>Old mails go, collected or not.</summary>
    public override void DayRefresh()
    {
        int days = Player.Current.Cfg<SetCfg>().RemainDays;
        _mailInfos.RemoveAll(mail => Gate.ServerTime - mail.CreateTime >= days * Day);
    }
}
