namespace Kelvarin.Game;

/// <summary>The way into a battle: presents the two fighters while the scene loads. The battle starts when it has gone.</summary>
public sealed partial class CardBattleLoading : AssetRootWidget, ILoading, IKeyLayer
{
    const float FadeTime = 0.25f;

    readonly AsyncCompletedWaiter _animationWaiter = new(1);

    [Stored] Label _enemyNameText, _playerNameText;
    [Stored] Image _enemyPortrait, _playerPortrait;

    BattleSeat? _seat;

    public static void Display(BattleSeat seat)
    {
        CardBattleManager.LoadingSeat = seat;
        LoadScene.Load(LoadScene.CardBattle, creator: Creator);
    }

    static CardBattleLoading Creator(AsyncCompletedWaiter? waiter)
    {
        var screen = Helper.getAssetRoot<CardBattleLoading>();
        screen._seat = CardBattleManager.LoadingSeat;
        screen.Object.SetParent(null);
        screen.World.Scenes.MakePersistent(screen.Object);
        return screen;
    }

    public void Display() => Object.IsActive = true;

    public Task OnCompleted()
    {
        _animationWaiter.Signal();
        return Task.CompletedTask;
    }

    protected override void OnFirstFrame()
    {
        // Until now it was transparent: it may have been drawn once before its animation starts.
        Object.Require<CanvasGroup>().Alpha = 1;
        if (_seat is null) return;
        Present(_seat.Agent.GetEnemyInitData(), _enemyNameText, _enemyPortrait);
        Present(_seat.Agent.GetViewTargetInitData(), _playerNameText, _playerPortrait);
        Get<Animator>()!.SetTrigger("start");
    }

    void Present(FighterInitData fighter, Label name, Image portrait)
    {
        name.Text = fighter.Name;
        portrait.Sprite = Helper.getCfg<HeadCfgs>(this)[fighter.Head].Portrait.LoadSprite(this);
    }

    [ClipCall]
    void PlayAppearanceAudio() => AudioManager.PlayNoWait(AudioChannelType.Foreground, Helper.getCfg<CardBattleCfg>(this).AppearanceAudio);

    [ClipCall]
    async void OnPlayEnd()
    {
        Get<Animator>()!.Rebind();
        await _animationWaiter;
        Object.Require<CanvasGroup>().FadeTo(0, FadeTime).OnComplete(Object.Destroy);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // No scene has taken the seat if the switch was cancelled.
        if (CardBattleManager.LoadingSeat == _seat) CardBattleManager.LoadingSeat = null;
        _seat?.ReadyWaiter.Signal();
    }
}
