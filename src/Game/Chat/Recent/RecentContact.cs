using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>The chat app's first tab: the latest conversations, below the fixed entries for notifications and help.</summary>
public sealed partial class RecentContact : Widget, INotifierEventListener
{
    [Stored] public SceneObject Grid;

    readonly TimerValueRef _roomLifeTimer = new(), _refreshTimer = new();
    FreeUsedList<RecentContactItem> _contactFList = null!;
    RecentContactItem _systemNoticeBnt = null!;

    /// <summary>A line has arrived since the list was built.</summary>
    bool _dirty;

    public NotifierEventType AttentionEvents => NotifierEventType.NewChatInfo | NotifierEventType.NewInvite;

    static ChatManager Manager => ChatManager.Current;

    public override void Show()
    {
        base.Show();
        Manager.TitleArea.SetActive(true);
        ShowSystemNotice(Player.Current.Chat.HasInvite);
        Refresh();
        StopTimers();
        this.AddTimer(1, RefreshRoomTimers, cycle: true, _roomLifeTimer);
        this.AddTimer(Manager.ChatCfg.RecentContactRefreshInterval, RefreshIfDirty, cycle: true, _refreshTimer);
    }

    /// <summary>Shows or hides the entry for notifications with its red dot, and returns it.</summary>
    public RecentContactItem ShowSystemNotice(bool show)
    {
        _systemNoticeBnt.Object.IsActive = show;
        _systemNoticeBnt.SetNotice(show);
        return _systemNoticeBnt;
    }

    /// <summary>Rows stay in place until the new list is there, so that nothing flickers.</summary>
    public async void Refresh()
    {
        _dirty = false;
        if (Player.Instance?.Chat is not { } chat) return;
        chat.MarkAllSeen();
        var refresh = this.BeginRefresh();
        var contacts = await chat.GetRecentChatInfosAsync().While(refresh);
        var rows = _contactFList.Used;
        int count = 0;
        foreach (var contact in contacts)
        {
            var row = count < rows.Count ? rows[count] : _contactFList.Alloc(Grid);
            row.Display(contact.Id, contact.Message, contact.Time, contact.Type);
            row.SetNotice(chat.IsUnread(contact));
            count++;
        }
        while (rows.Count > count) _contactFList.Free(rows[^1]);
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (e.Type == NotifierEventType.NewChatInfo) _dirty = true;
        // The event may have waited in the queue while the last invitation was answered.
        else if (Player.Instance is { Chat.HasInvite: true }) ShowSystemNotice(true);
    }

    protected override void OnCreate() => _contactFList = this.CreatePool<RecentContactItem>();

    protected override void OnWake()
    {
        base.OnWake();
        _systemNoticeBnt = AddFixedEntry(SpecialNpcIdEnum.SystemNotice);
        _systemNoticeBnt.Object.IsActive = false;
        AddFixedEntry(SpecialNpcIdEnum.IllustratedStrategy);
    }

    protected override void OnEnable() => Manager.TitleArea.SetTitle(Manager.StrCfgs.Chat);

    protected override void OnDisable()
    {
        this.BeginRefresh();
        StopTimers();
    }

    RecentContactItem AddFixedEntry(SpecialNpcIdEnum id)
    {
        var entry = this.Instantiate<RecentContactItem>(Grid);
        entry.Object.Name = id.ToString();
        entry.Display((int)id, Manager.NpcCfg[(int)id]!.LastMsg, Gate.ServerTime, RecentContactType.Npc);
        return entry;
    }

    void RefreshIfDirty()
    {
        if (_dirty) Refresh();
    }

    void RefreshRoomTimers()
    {
        for (int i = 0; i < _contactFList.Used.Count; i++) _contactFList.Used[i].RefreshRoomTimer();
    }

    void StopTimers()
    {
        _roomLifeTimer.Stop();
        _refreshTimer.Stop();
    }
}
