namespace Kelvarin.Server;

/// <summary>Lines from friends, oldest first. Each is kept until it is known to have reached the player.</summary>
sealed partial class PlayerInbox
{
    [Stored] public List<InboxLine> Lines = [];
}

/// <summary>How far a line has got on the player's current connection.</summary>
enum Delivery { Waiting, Pushed, Fetched }

sealed partial class InboxLine
{
    [Stored] public long SenderId;
    [Stored] public string Text = "";
    [Stored] public int Time;
    [Stored] public Delivery Delivery;

    /// <summary>The clock's timestamp of the push.</summary>
    [Stored] public long PushedAt;
}
