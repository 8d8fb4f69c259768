using System.Collections.Specialized;
using NetMsg.Journal;

namespace Kelvarin.Server;

/// <summary>
/// The diaries on the duel app's story tab. The story itself is played and saved on the player's machine, which reports only its end; so
/// every place of a bought diary is open.
/// </summary>
sealed class JournalModule : Module
{
    public GetJournalP GetAll(Player player, GetJournalQ _) =>
        new([.. player.Get<PlayerJournal>().Diaries.Select(diary => diary.Value.ToMessage(diary.Key))]);

    /// <summary>The client has already deducted the price; if it was refused, it gets its coins back with the true list.</summary>
    public void Buy(Player player, BuyDiaryQ request)
    {
        var owned = player.Get<PlayerJournal>().Diaries;
        var cards = player.Get<PlayerCards>();
        var diary = Table<DiaryCfgs>()[request.Id];
        bool isAllowed = diary is not null && !owned.ContainsKey(request.Id)
            && player.Get<PlayerApps>().SystemLevel >= diary.SystemLevel && cards.Coins >= diary.Gold;
        if (!isAllowed)
        {
            Refresh(player);
            return;
        }
        cards.Coins -= diary!.Gold;
        owned[request.Id] = new();
    }

    /// <summary>All chapters of a bought diary, whichever was asked for: the client replaces them as a whole.</summary>
    public GetChapterP GetChapters(Player player, GetChapterQ request)
    {
        bool isOwned = player.Get<PlayerJournal>().Diaries.ContainsKey(request.DiaryId);
        var chapters = isOwned ? Table<DiaryCfgs>()[request.DiaryId]?._chapters ?? [] : [];
        return new(request.DiaryId, [.. chapters.Select(ToMessage)]);
    }

    ChapterInfo ToMessage(ChapterCfg chapter)
    {
        int open = 0;
        foreach (var point in chapter.Transports) open |= 1 << point.Id;
        return new(chapter.Id, new BitVector32(open), [.. Table<DiaryCfgs>().InitActors]);
    }

    public void ReRead(Player player, ReReadQ request)
    {
        if (player.Get<PlayerJournal>().Diaries.GetValueOrDefault(request.DiaryId) is { } diary)
            (diary.Opened, diary.Readed, diary.Rewarded) = (true, false, true);
    }

    public void Finish(Player player, DiaryReadedQ request)
    {
        if (player.Get<PlayerJournal>().Diaries.GetValueOrDefault(request.DiaryId) is { } diary)
            (diary.Opened, diary.Readed) = (true, true);
    }

    [Command("marks a bought diary as read to its end")]
    public void DiaryRead(Player player, int diaryId)
    {
        Finish(player, new(diaryId));
        Refresh(player);
    }

    void Refresh(Player player)
    {
        World.Module<CardModule>().PushCollection(player);
        player.Push(GetAll(player, new()));
    }
}
