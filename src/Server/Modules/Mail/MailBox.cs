using Script.AOT.Jsons;

namespace Kelvarin.Server;

/// <summary>A player's mails, the newest last.</summary>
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

    /// <summary>A JSON array, as it is sent.</summary>
    [Stored] public string Rewards = "[]";
    [Stored] public bool IsCollected;
    [Stored] public bool IsRead;
    [Stored] public int Time;
}

/// <summary>A mail before somebody gets it.</summary>
sealed record MailTemplate(string Title, string Content, CompoundRewardWrapper[] Rewards);
