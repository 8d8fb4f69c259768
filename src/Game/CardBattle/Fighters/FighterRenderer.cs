using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Game;

/// <summary>The view of one side: portrait, action points, crystals, drawn cards and emoji.</summary>
public abstract partial class FighterRenderer : Component
{
    const float PulseScale = 1.3f, PulseDuration = 0.2f;

    /// <summary>The part of the interval between two emoji that the bubble's own motion is taken to last.</summary>
    const float EmojiLead = 0.6f;

    [Stored, Child<Image>(0)] RectTransform _portraitAnim;
    [Stored] Image _portraitImage;
    [Stored] DrawAnimController _drawAnimController;
    [Stored] public ActionPointRenderer ActionPoint;
    [Stored] public CrystalRenderer Crystal;
    [Stored] Image _emojiPic;
    [Stored] Label _emojiText;
    [Stored, Sound] string _emojiAudio = "";

    readonly TimerValueRef _emojiTimer = new();
    Tween _emojiTweener;

    public long PlayerId { get; private set; }

    public virtual string Name { get; set; } = "";

    public int Head
    {
        get;
        set
        {
            field = value;
            _portraitImage.Sprite = Manager.GetPortraitSprite(value);
            _portraitAnim.GetChildComponent<Image>(0)!.Sprite = _portraitImage.Sprite;
        }
    }

    public BoardRenderer Board { get; private set; } = null!;

    protected static CardBattleManager Manager => CardBattleManager.Current;

    public virtual void Initialize(BoardRenderer board, FighterInitData data)
    {
        Board = board;
        Name = data.Name;
        Head = data.Head;
        PlayerId = data.PlayerId;
        ActionPoint.Initialize(data);
        Crystal.Initialize(data.Crystals, data.CrytalsMaxHp);
    }

    /// <summary>Takes over the rules' values, after an event could not be played.</summary>
    public virtual void Resync(Fighter fighter)
    {
        ActionPoint.Resync(fighter.Stamina, fighter.StaminaUnLocked);
        foreach (var crystal in fighter.Crystals) Crystal[crystal.Position].SetHealth(crystal.Health);
    }

    /// <summary>Adds a card without the draw animation: from the opening pick, or back from the board.</summary>
    public abstract void AddToHands(int skinId);

    /// <summary>Called by the draw animation as each card reaches the hand.</summary>
    protected abstract void OnDrawCard(RenderDrawCard drawCard, int skinId);

    /// <summary>Called after one of this side's cards has entered the board or died.</summary>
    public virtual void OnInBoardStateChanged() { }

    /// <summary>Called when the next emoji may be sent.</summary>
    protected virtual void OnSendEmojiDone() { }

    public virtual void HandleRendering(RenderTurnStart start)
    {
        var group = _portraitAnim.Get<CanvasGroup>()!;
        _portraitAnim.KillTweens();
        _portraitAnim.Object.IsActive = true;
        var fade = group.FadeTo(0, PulseDuration);
        _portraitAnim.ScaleTo(PulseScale, PulseDuration).OnComplete(() =>
        {
            _portraitAnim.Object.IsActive = false;
            _portraitAnim.LocalScale = Vector3.One;
            fade.Kill();
            group.Alpha = 1;
        });
    }

    public virtual void HandleRendering(RenderAutoFight fight) { }

    public abstract void HandleRendering(RenderChoseCard chose);

    /// <summary>Completes when the card has left the hand.</summary>
    public abstract CoroutineTask HandleRendering(RenderPlayCard play);

    public void HandleRendering(RenderUnLockedStaminaModify modify)
    {
        ActionPoint.ModifyUnLocked(modify.Diff);
        OnInBoardStateChanged();
        Complete(modify);
    }

    public void HandleRendering(RenderStaminaModify modify)
    {
        ActionPoint.Modify(modify.Diff);
        Complete(modify);
    }

    public async void HandleRendering(RenderPropertyModify modify)
    {
        if (modify.BeHurtable is Crystal) await Crystal.WaitBeHurt(modify.Position);
        else if (modify.BeHurtable is Card && Board[modify.Position].Card is { } view) await view.HandleRendering(modify);
        Complete(modify);
    }

    public async void HandleRendering(RenderCrystalResonance resonance)
    {
        var waiter = new AsyncCompletedWaiter(resonance.Positions.Count);
        foreach (int position in resonance.Positions) Crystal.BeHurt(position, waiter);
        await waiter;
        Complete(resonance);
    }

    public async void HandleRendering(RenderDrawCard draw)
    {
        await _drawAnimController.DrawCard(draw, OnDrawCard);
        Complete(draw);
    }

    public void HandleRendering(RenderSendEmoji emoji)
    {
        // The id comes from the other player's machine.
        if (Manager.CardBatCfg.EmojisPlayer.ElementAtOrDefault(emoji.SendEmoji.EmojiId) is { } text) ShowEmoji(text);
        Complete(emoji);
    }

    static void Complete(IRenderable renderable) => CardBattleManager.Seat?.Agent.OnRenderComplete(renderable);

    void ShowEmoji(string text)
    {
        var cfg = Manager.CardBatCfg;
        _emojiTimer.Stop();
        _emojiText.Text = text;
        _emojiPic.Object.IsActive = true;
        if (!_emojiTweener.Exists)
        {
            var slide = _emojiPic.Object.Rect!.MoveBy(new(cfg.EmojiMoveDistance, 0), cfg.EmojiMoveDuration);
            _emojiTweener = slide.Ease(Ease.OutBack).OnComplete(HideEmojiLater).KeepAlive();
        }
        _emojiTweener.Restart();
        AudioManager.PlayNoWait(AudioChannelType.Foreground, _emojiAudio);
    }

    async void HideEmojiLater()
    {
        var cfg = Manager.CardBatCfg;
        await this.Delay(cfg.EmojiStayDuration, _emojiTimer);
        _emojiTweener.Rewind();
        _emojiPic.Object.IsActive = false;
        await this.Delay(Math.Max(0, cfg.SendEmojiInterval - EmojiLead), _emojiTimer);
        OnSendEmojiDone();
    }
}
