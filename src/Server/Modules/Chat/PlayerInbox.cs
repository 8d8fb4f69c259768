namespace Kelvarin.Server;

/// <summary>Lines from friends, oldest first. Each is kept until the player's client has acknowledged it.</summary>
sealed partial class PlayerInbox
{
    [Stored] public List<InboxLine> Lines = [];
}

sealed partial class InboxLine
{
    [Stored] public long SenderId;
    [Stored] public string Text = "";
    [Stored] public int Time;

    /// <summary>Numbers the push or reply that carried the line on the current connection; 0 while it waits.</summary>
    [Stored] public int DeliveryNumber;
}
