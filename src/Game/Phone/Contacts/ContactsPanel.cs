// A namespace of its own, because the chat app has a page of this name too.
using NetMsg.Player;

namespace Kelvarin.Game.PhoneApp;

/// <summary>The phone app's page with the player's contacts. It keeps asking whether they are online while it is open.</summary>
[StoredName("PhoneContactsPanel")]
public sealed partial class ContactsPanel : Widget, IMessageListener
{
    const float PullSeconds = 2;
    const int States = (int)(PlayerDynamicTag.Online | PlayerDynamicTag.Idle);

    [Stored] public PlayerHead HeadImg;
    [Stored] public Label PhoneNumberText, ContactCount;
    [Stored] public SceneObject ContactBoxGrid;
    [Stored] SceneObject _noContactTip;

    readonly TimerValueRef _pullTimer = new();
    FreeUsedList<ContactsPanelItem> _free = null!;

    public ModuleEnum ModuleEnum => ModuleEnum.Phone;

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (IsRunning && Phone.ChangesContacts(iUnPackable)) ShowRows();
    }

    protected override void OnCreate()
    {
        var group = ContactBoxGrid.Get<ToggleGroup>()!;
        _free = this.CreatePool<ContactsPanelItem>(item => item.Initialize(group));
    }

    protected override void OnWake() => _noContactTip.GetInChildren<Label>()!.Text = PhoneManager.Current.StrCfgs.NoContactTips;

    protected override void OnEnable()
    {
        PhoneNumberText.Text = $"{Player.Current.PlayerId}";
        HeadImg.Display(Player.Current.PlayerId);
        ShowRows();
        this.AddTimer(PullSeconds, PullStates, cycle: true, _pullTimer);
    }

    protected override void OnDisable()
    {
        this.BeginRefresh();
        _pullTimer.Stop();
        _free.Recycle();
    }

    async void ShowRows()
    {
        var contacts = await Player.Current.Phone.GetContactInfosAsync().While(this.BeginRefresh());
        _noContactTip.IsActive = contacts.Count == 0;
        ContactCount.Text = $"{contacts.Count}/{Chat.Limits.ContactsNum}";
        _free.Match(contacts, row => row.PlayerId, id => _free.Alloc(ContactBoxGrid).Display(id));
        PullStates();
    }

    void PullStates()
    {
        var ids = _free.Used.Select(item => item.PlayerId).ToList();
        if (ids.Count > 0) DynamicCaches.TriggerPlayerCacheRefresh(ids, States);
    }
}
