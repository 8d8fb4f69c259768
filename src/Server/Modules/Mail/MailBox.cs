using Script.AOT.Jsons;

namespace Kelvarin.Server;

/// <summary>A player's mails, oldest first.</summary>
sealed partial class MailBox
{
    [Stored] public List<Mail> Mails = [];
    [Stored] public int LastId;
}

sealed partial class Mail
{
    [Stored] public int Id;
    [Stored] public string Title = "";
    [Stored] public string Content = "";

    /// <summary>The rewards as a JSON array, as sent to the client.</summary>
    [Stored] public string Rewards = "[]";
    [Stored] public bool IsCollected;
    [Stored] public bool IsRead;
    [Stored] public int Time;
}

/// <summary>The content of a mail that can be sent to any player.</summary>
sealed record MailTemplate(string Title, string Content, CompoundRewardWrapper[] Rewards);
