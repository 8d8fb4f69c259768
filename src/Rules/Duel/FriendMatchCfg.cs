/*
 * Holds the texts and the refresh interval for matches between friends as plain stored data:
 * nothing here computes, and a text that the table leaves out stays empty, not null.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class FriendMatchCfg
{
    /// <summary>Seconds.</summary>
    [Stored] public int RefreshInterval;
    [Stored] public string FriendBusy = "";
    [Stored] public string FriendInTutorial = "";
    [Stored] public string NotFriend = "";
    [Stored] public string NotOnline = "";
    [Stored] public string NoGroup = "";
    [Stored] public string WaitConfirme = "";
    [Stored] public string HasInvite = "";
    [Stored] public string FriendRefuse = "";
    [Stored] public string HasCancelInvite = "";
}
