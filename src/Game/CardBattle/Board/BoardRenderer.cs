using System.Collections;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Game;

/// <summary>
/// The twelve positions, with the viewer's side always at the bottom. Events find their cards by the positions that they recorded, because
/// the rules have moved on; a card that has no view there has left the board and is skipped.
/// </summary>
public sealed partial class BoardRenderer : AssetNodeWidget, IEnumerable<FieldRenderer>
{
    const float MoveTime = 0.25f;

    /// <summary>The picture that follows the pointer while a card is dragged from the hand.</summary>
    [Stored] public DragItem DragAgent;

    /// <summary>The viewer's side and the opponent's, each with six positions as children.</summary>
    [Stored] List<Transform> _fieldPanel = [];
    [Stored] TurnClock _turnClock;

    BattleRenderer _battleRenderer = null!;
    FriendOverPanel? _friendOverAnim;
    SportOverPanel? _sportOverAnim;
    TutorialOverPanel? _tutorialOverAnim;
    RankOverPanel? _rankOverAnim;

    /// <summary>In the order of their positions.</summary>
    public List<FieldRenderer> FieldRenderers { get; } = [];

    public FieldRenderer this[int position] => FieldRenderers[position];

    public FriendOverPanel FriendOverAnim => _friendOverAnim ??= this.Instantiate<FriendOverPanel>(DisplayArea);
    public SportOverPanel SportOverAnim => _sportOverAnim ??= this.Instantiate<SportOverPanel>(DisplayArea);
    public TutorialOverPanel TutorialOverAnim => _tutorialOverAnim ??= this.Instantiate<TutorialOverPanel>(DisplayArea);
    public RankOverPanel RankOverAnim => _rankOverAnim ??= this.Instantiate<RankOverPanel>(DisplayArea);

    static SceneObject DisplayArea => CanvasHelper.Instanse!.DisplayArea.Object;
    static CardBattleManager Manager => CardBattleManager.Current;
    static Agent Agent => CardBattleManager.Agent;

    public void Initialize(BattleRenderer battleRenderer, List<FieldInitData> initDatas)
    {
        _battleRenderer = battleRenderer;
        Fighter[] sides = [Agent.GetViewTarget(), Agent.GetEnemy(Agent.ViewTargetId)];
        for (int side = 0; side < sides.Length; side++)
        {
            for (int i = 0; i < Board.FighterFieldNum; i++)
            {
                var field = _fieldPanel[side].GetChildComponent<FieldRenderer>(i)!;
                field.PlayerId = sides[side].PlayerId;
                field.Initialize(sides[side].FieldOffset + i);
                FieldRenderers.Add(field);
            }
        }
        FieldRenderers.Sort((a, b) => a.Position - b.Position);
        foreach (var data in initDatas)
        {
            if (data.SkinId == 0) continue;
            _ = Manager.CardBoadList.Alloc().EnterInitialize(this[data.FieldId], data.SkinId, data.ModifiyInit ? data : null);
        }
    }

    /// <summary>Forgets the card of a position, and leaves its view alone.</summary>
    public void RemoveCard(int position) => this[position].Card = null;

    public bool HasCanReplaceGuard(long playerId)
    {
        foreach (var field in FieldRenderers)
            if (field.PlayerId == playerId && field.Card is { Cfg.Type: CardType.Guard, CanReplace: true }) return true;
        return false;
    }

    public void RefreshGuard(long playerId, bool showReplace)
    {
        foreach (var field in FieldRenderers)
            if (field.PlayerId == playerId && field.Card is { Cfg.Type: CardType.Guard } guard) guard.ShowReplace(showReplace);
    }

    public void HandleRendering(RenderTurnStart start)
    {
        _turnClock.Start(_battleRenderer, start.Duration, isOwnTurn: start.PlayerId == Agent.ViewTargetId);
        foreach (var field in FieldRenderers) field.Card?.HandleRendering(start);
    }

    public void HandleRendering(RenderAutoFight fight) => EndTurn();

    public void HandleRendering(RenderGameOver over) => EndTurn();

    void EndTurn()
    {
        _turnClock.Stop();
        foreach (var field in FieldRenderers) field.Card?.CanUseSkill = false;
    }

    public async CoroutineTask HandleRendering(RenderPlayCard play)
    {
        // The opponent's card is shown where the caption is.
        if (play.PlayerId != Agent.ViewTargetId) HideCaption();
        var fighter = _battleRenderer.Fighters[play.PlayerId];
        await fighter.HandleRendering(play);
        await Manager.CardBoadList.Alloc().EnterInitialize(this[play.Position], play.SkinId, null);
        fighter.OnInBoardStateChanged();
    }

    public void HandleRendering(RenderReCallFromField recall)
    {
        var field = this[recall.Position];
        field.EffectRenderer.PlayEffect(_recallEffect, recall.Card.Cfg.Property);
        field.Card?.Remove();
        _battleRenderer.Fighters[field.PlayerId].AddToHands(recall.Card.SkinId);
    }

    /// <summary>The two positions exchange what they hold; either may be empty.</summary>
    public void HandleRendering(RenderMoveCard move)
    {
        var (from, to) = (this[move.OldPosition], this[move.NewPosition]);
        (from.Card, to.Card) = (to.Card, from.Card);
        Slide(to.Card, from);
        Slide(from.Card, to);
    }

    static void Slide(FieldCardRenderer? card, FieldRenderer from)
    {
        if (card is null) return;
        card.RectTransform.KillTweens();
        card.RectTransform.Position = from.Transform.Position;
        card.RectTransform.MoveTo(default, MoveTime);
    }

    public async CoroutineTask HandleRendering(RenderCardDeath death)
    {
        var field = this[death.Position];
        if (field.Card is { } card) await card.BeDeath();
        _battleRenderer.Fighters[field.PlayerId].OnInBoardStateChanged();
    }

    /// <summary>Replaces the cards that differ from the rules' board, after an event could not be played.</summary>
    public void Resync(Board board)
    {
        AttackAgent.Object.IsActive = false;
        foreach (var field in FieldRenderers)
        {
            var (view, card) = (field.Card, board[field.Position].Card);
            view?.Object.IsActive = true;
            if ((view?.SkinId, view?.AttackValue, view?.HealthValue) == (card?.SkinId, card?.Attack, card?.Health)) continue;
            view?.Remove();
            if (card is not null)
                Manager.CardBoadList.Alloc().Place(field, card.SkinId, new FieldInitData { Attack = card.Attack, Health = card.Health });
        }
    }

    public IEnumerator<FieldRenderer> GetEnumerator() => FieldRenderers.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
