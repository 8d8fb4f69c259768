namespace Kelvarin.Game;

/// <summary>The tab with friend requests and invitations.</summary>
public sealed partial class ChatNotification : Frame
{
    /// <summary>Shows a friend request from a story character. Its button has the focus name "GuideAgree".</summary>
    public void GuideAddNpcReq(int npcId) { }
}

/// <summary>The tab with the latest conversations.</summary>
public sealed partial class RecentContact : Widget
{
    [Stored] RecentContactItem _systemNoticeBnt;

    /// <summary>Shows or hides the fixed system-notice entry, and returns it.</summary>
    public RecentContactItem ShowSystemNotice(bool show)
    {
        _systemNoticeBnt.Object.IsActive = show;
        return _systemNoticeBnt;
    }
}

/// <summary>An entry of <see cref="RecentContact"/>.</summary>
public sealed partial class RecentContactItem : Widget, IFocusAble
{
    public string FocusName { get; set; } = "";
}
