using NetMsg.Card;
using NetMsg.Player;

namespace Kelvarin.Game;

/// <summary>Invites a contact to a friend match. The contacts' states are kept up to date while the page is open.</summary>
public sealed partial class FriendlyMatchPanel : Frame, IIdleModifier, IMessageListener
{
    const int States = (int)(PlayerDynamicTag.Online | PlayerDynamicTag.Idle);

    [Stored] ScrollView _scrollRect;
    [Stored] SceneObject _noFrdHintObj;

    FreeUsedList<FriendlyMatchInviteItem> _freeList = null!;
    List<long> _contactInfos = [];

    /// <summary>The player can be invited here, too.</summary>
    public bool IsIdle => true;

    public ModuleEnum ModuleEnum => ModuleEnum.Phone;

    FriendMatchCfg Cfg => Helper.getCfg<FriendMatchCfg>(AssetRoot);

    protected override void OnCreate() => _freeList = this.CreatePool<FriendlyMatchInviteItem>(item => item.Initialize(this));

    protected override void OnWake() =>
        _noFrdHintObj.GetInChildren<Label>()!.Text = DuelManager.Current.StrCfg.FrdlyMatchNoFrdsHint;

    protected override async void OnEnable()
    {
        base.OnEnable();
        DuelManager.Current.SetTitleText(DuelManager.Current.StrCfg.DuelFriendlyMatch);
        _contactInfos = await Player.Current.Phone.GetContactInfosAsync().While(this.BeginRefresh());
        if (IsVisible) Refresh();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _freeList.Recycle();
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (IsRunning && Phone.ChangesContacts(iUnPackable)) ShowRows();
    }

    public void Refresh()
    {
        ShowRows();
        Run(KeepFresh());
    }

    void ShowRows()
    {
        _noFrdHintObj.IsActive = _contactInfos.Count == 0;
        _freeList.Match(_contactInfos, item => item.Contact, id => _freeList.Alloc(_scrollRect.Content!.Object).Display(id));
    }

    IEnumerator<Wait> KeepFresh()
    {
        while (true)
        {
            if (_contactInfos.Count > 0) DynamicCaches.TriggerPlayerCacheRefresh(_contactInfos, States);
            yield return Wait.Seconds(Cfg.RefreshInterval);
        }
    }

    public async void OnInviteFriendMatch(long friendId)
    {
        int deckSize = DuelManager.Current.DuelCfg.DecksCardLimt[Rules.MatchType.Friend.ToIndex()].Size;
        if ((await Player.Current.Card.GetCardGroupInfo(0)).Count < deckSize)
        {
            _ = SimpleMsgBox.Instance.DisplayCaution(Cfg.NoGroup, isAutoHide: false);
            return;
        }
        var reply = await Gate.SendAsync(new InviteFriendQ(friendId), true);
        if (reply.Result == InviteResult.Success)
        {
            if (await SimpleMsgBox.Instance.DisplayInviteMatch(Cfg.WaitConfirme) == MessageBoxButton.Cancel) Gate.Send(new CancelInviteQ());
            return;
        }
        string? refusal = reply.Result switch
        {
            InviteResult.NotOnline => Cfg.NotOnline,
            InviteResult.NotFriend => Cfg.NotFriend,
            InviteResult.Busy => Cfg.FriendBusy,
            InviteResult.InTutorial => Cfg.FriendInTutorial,
            _ => null,
        };
        // The friend may be busy with inviting this player, whose answer is awaited now.
        if (refusal is not null && !FrameStack.IsCovered) _ = SimpleMsgBox.Instance.DisplayCaution(refusal, isAutoHide: false);
    }
}
