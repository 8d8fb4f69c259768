using NetMsg.Journal;

namespace Kelvarin.Server;

/// <summary>The diaries that a player has bought, by id.</summary>
sealed partial class PlayerJournal
{
    [Stored] public Dictionary<int, BoughtDiary> Diaries = [];
}

sealed partial class BoughtDiary
{
    [Stored] public bool Opened;

    /// <summary>It was read to its end.</summary>
    [Stored] public bool Readed;
    [Stored] public bool Rewarded;

    public DiaryInfo ToMessage(int id) => new(id, Opened, Readed, Rewarded);
}
