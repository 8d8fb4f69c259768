namespace Kelvarin.Server;

/// <summary>A login, stored under its name.</summary>
sealed partial class Account
{
    /// <summary>As good as the password: it never leaves this class's rows. Empty for an account that doesn't exist.</summary>
    [Stored] public string Digest = "";

    /// <summary>0 before the role is made.</summary>
    [Stored] public long PlayerId;

    /// <summary>Given out by the account service, each good for one login.</summary>
    [Stored] public List<Ticket> Tickets = [];
}

[Stored]
readonly partial record struct Ticket(string Token, int Time);

/// <summary>Who comes next.</summary>
sealed partial class PlayerIds
{
    /// <summary>The ids below belong to the people that the server has invented.</summary>
    [Stored] public long Next = 10_000_001_000;
}
