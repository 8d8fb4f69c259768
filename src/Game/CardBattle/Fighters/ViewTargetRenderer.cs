using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Game;

/// <summary>The viewer's side, with the open hand and the deck.</summary>
public sealed partial class ViewTargetRenderer : FighterRenderer
{
    [Stored] HandsRenderer _handsRenderer;
    [Stored] Label _deckNumText;
    [Stored] Button _sendEmojiBtn;

    /// <summary>Explains why a turn starts with fewer action points than are unlocked.</summary>
    [Stored] Label _upkeepText;

    int _upkeep;

    public HandsRenderer Hands => _handsRenderer;

    public int DeckNumber
    {
        get;
        private set
        {
            field = value;
            _deckNumText.Text = $"{value}";
        }
    }

    /// <summary>True from the start of the viewer's turn until its fight begins.</summary>
    public bool IsInTurn { get; private set; }

    public override void Initialize(BoardRenderer board, FighterInitData data)
    {
        base.Initialize(board, data);
        Hands.Initialize(data.Hands);
        DeckNumber = data.Decks.Count;
    }

    public override void Resync(Fighter fighter)
    {
        base.Resync(fighter);
        DeckNumber = fighter.Decks.Count;
        List<int> missing = [.. fighter.Hands];
        foreach (int skinId in Hands.Select(card => card.SkinId).ToList())
            if (!missing.Remove(skinId)) Hands.RemoveCard(skinId);
        missing.ForEach(Hands.AddCard);
        Hands.RefreshCardPlayState();
    }

    public override void AddToHands(int skinId) => Hands.AddCard(skinId);

    protected override void OnDrawCard(RenderDrawCard drawCard, int skinId)
    {
        Hands.AddCard(skinId);
        if (drawCard.FromDecks) DeckNumber--;
    }

    public override void OnInBoardStateChanged() => Hands.RefreshCardPlayState();

    protected override void OnSendEmojiDone()
    {
        if (!IsInTurn && CardBattleManager.Seat?.IsPlayerAreViewTarget() == true) _sendEmojiBtn.Object.IsActive = true;
    }

    public override void HandleRendering(RenderTurnStart start)
    {
        base.HandleRendering(start);
        IsInTurn = true;
        Hands.OnEnterTurn();
    }

    public override void HandleRendering(RenderAutoFight fight)
    {
        IsInTurn = false;
        Hands.OnAutoFightBegin();
    }

    public override void HandleRendering(RenderChoseCard chose)
    {
        foreach (int skinId in chose.Cards) AddToHands(skinId);
        DeckNumber -= chose.Cards.Count;
    }

#pragma warning disable CS1998 // The viewer's card leaves the hand at once.
    public override async CoroutineTask HandleRendering(RenderPlayCard play) => Hands.RemoveCard(play.SkinId);
#pragma warning restore CS1998

    protected override void OnFrame()
    {
        if (Board is null) return;
        int upkeep = 0;
        foreach (int position in CardBattleManager.Agent.GetViewTarget().GetPositions()) upkeep += Board[position].Card?.Cfg.Price ?? 0;
        if (upkeep == _upkeep) return;
        _upkeep = upkeep;
        _upkeepText.Text = string.Format(Manager.StrCfg.BattleUpkeep, upkeep);
    }
}
