namespace Kelvarin.Server;

/// <summary>A login account, stored under its name.</summary>
sealed partial class Account
{
    /// <summary>
    /// The password digest. It is equivalent to the password, so never log or send it. Empty if the account doesn't exist.
    /// </summary>
    [Stored] public string Digest = "";

    /// <summary>0 until the role is created.</summary>
    [Stored] public long PlayerId;

    /// <summary>Login tickets issued by the account service; each is valid once.</summary>
    [Stored] public List<Ticket> Tickets = [];
}

[Stored]
readonly partial record struct Ticket(string Token, int Time);

/// <summary>The counter for new player ids.</summary>
sealed partial class PlayerIds
{
    /// <summary>Lower ids are reserved for bots.</summary>
    [Stored] public long Next = 10_000_001_000;
}
