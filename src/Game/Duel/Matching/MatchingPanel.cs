using Auxiliary.Utils;
using NetMsg.Card;
using NetMsg.CardBattle;
using NetMsg.Player;
using MatchType = Kelvarin.Rules.MatchType;

namespace Kelvarin.Game;

/// <summary>
/// The wait between signing up and the battle. It ends when the server announces a battle, when the player cancels, or, for a normal
/// match, when the computer takes the other seat.
/// </summary>
public sealed partial class MatchingPanel : AssetRootWindow, IMessageListener, INotifierEventListener
{
    [Stored] Label _hint;
    [Stored] Image _processImage;
    [Stored] Label _timeText;
    [Stored] Button _cancelBtn;

    readonly TimerValueRef _aiTimerValueRef = new();
    MatchType _matchType;
    int _usedIndex;

    /// <summary>Set once a cancel or the computer fallback has begun, so that the other one can't follow.</summary>
    bool _isWithdrawing;
    AnnouncedBattle? _battle;

    /// <summary>Queues the announced battle's messages until its seat reads them.</summary>
    MessageListener? _messageListener;

    public static MatchingPanel Instance => CanvasHelper.Popup<MatchingPanel>();

    public override IAssetRoot AssetRoot => this;
    public override bool IsIdle => false;
    public ModuleEnum ModuleEnum => ModuleEnum.Card | ModuleEnum.CardBattle;
    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    DuelCfg Cfg => Helper.getCfg<DuelCfg>(this);

    protected override void OnCreate() => _cancelBtn.Clicked.Add(OnCancelClick);

    /// <param name="usedIndex">The deck slot that was signed up.</param>
    public void ShowSport(int usedIndex)
    {
        _usedIndex = usedIndex;
        Display(MatchType.Sport);
    }

    public void ShowRank() => Display(MatchType.Rank);

    public void FriendShow() => Display(MatchType.Friend);

    public void Display(MatchType matchType)
    {
        (_matchType, _isWithdrawing) = (matchType, false);
        ForgetBattle();
        Object.MoveToFront();
        Show();
        StopWaiting();
        _hint.Text = Cfg.Hints[World.Random.Next(Cfg.Hints.Length)];
        Run(CountDown(Cfg.CancelNeedTime));
        if (matchType == MatchType.Sport) StartFallbackTimer();
    }

    void StartFallbackTimer() => this.AddTimer(Cfg.StartAITime, StartComputerBattle, valueRef: _aiTimerValueRef);

    public override void Hide()
    {
        base.Hide();
        _aiTimerValueRef.Stop();
    }

    IEnumerator<Wait> CountDown(int seconds)
    {
        string format = Helper.getCfg<StringCfg>(this).MatchingTime;
        double begin = World.Clock.Time;
        _timeText.Object.IsActive = true;
        for (int left = seconds; left > 0; left--)
        {
            _timeText.Text = string.Format(format, left);
            while (World.Clock.Time - begin < seconds - left + 1)
            {
                _processImage.FillAmount = 1 - (float)(World.Clock.Time - begin) / seconds;
                yield return Wait.Frame;
            }
        }
        _processImage.FillAmount = 0;
        _timeText.Object.IsActive = false;
        _cancelBtn.Object.IsActive = true;
    }

    /// <summary>Ends the countdown and the fallback timer, and takes the cancel button away.</summary>
    void StopWaiting()
    {
        StopRoutines();
        _aiTimerValueRef.Stop();
        _timeText.Object.IsActive = _cancelBtn.Object.IsActive = false;
    }

    async void OnCancelClick()
    {
        if (_isWithdrawing) return;
        _isWithdrawing = true;
        if (_matchType == MatchType.Rank) Player.Current.Card.CancelRanked();
        else if (!await Player.Current.Card.CancelMatch(byAi: false)) Log.Warning("取消娱乐赛匹配失败");
        if (_battle is null) Close();
    }

    async void StartComputerBattle()
    {
        if (_isWithdrawing || !Gate.IsConnected) return;
        _isWithdrawing = true;
        if (!await Player.Current.Card.CancelMatch(byAi: true))
        {
            Log.Warning("启动AI时取消匹配失败");
            _isWithdrawing = false;
            // The opponent may still leave before the battle is announced.
            if (_battle is null) StartFallbackTimer();
            return;
        }
        StopWaiting();
        var opponents = Helper.getCfg<CardAIInitCfgs>(this);
        // The last row is never drawn.
        var setup = opponents[1 + World.Random.Next(Math.Max(1, opponents.Length - 1))]!;
        if (await ComputerSeat.Start(setup, _usedIndex, shuffle: true)) return;
        FlyTip.Refuse(Helper.getCfg<StringCfg>(this).BattleNotStarted);
        Close();
    }

    /// <summary>Closes this panel even while a message box blocks the back key.</summary>
    void Close() => FrameStack.Close(this);

    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (message is EnterBattleFieldP announcement) EnterBattleField(announcement);
        else if (message is NoticeCancelInviteP && _matchType == MatchType.Friend) Close();
    }

    /// <summary>Also enters a battle that is announced just after a cancel: the server has paired the players by then.</summary>
    void EnterBattleField(EnterBattleFieldP announcement)
    {
        Show();
        StopWaiting();
        ForgetBattle();
        Player.Current.Card.OnBattleStarted();
        _messageListener = MessageListener.Create(ModuleEnum.CardBattle, null);
        _messageListener.OpenDispatcher = false;
        _battle = new(Helper.getCfg<CardBattleInitCfgs>(this)[_matchType]!, announcement);
        DynamicCaches.TriggerPlayerCacheRefresh([announcement.Offensive.PlayerId, announcement.Defensive.PlayerId],
            (int)(PlayerDynamicTag.Head | PlayerDynamicTag.Name));
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (_battle is not { IsComplete: false } battle || e is not PlayerInfoUpdateEvent { PlayerId: var id }) return;
        var profile = DynamicCaches.GetPlayerCache(id);
        battle.Introduce(id, profile.Name, profile.Head);
        if (!battle.IsComplete) return;
        (var listener, _messageListener) = (_messageListener!, null);
        CardBattleLoading.Display(new NetworkSeat(_matchType, battle.Setup, listener));
    }

    void ForgetBattle()
    {
        _messageListener.Live()?.Object.Destroy();
        (_messageListener, _battle) = (null, null);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ForgetBattle();
    }
}
