using Kelvarin.Rules;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Skills;

namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>One of the twelve positions, with the card that stands on it.</summary>
public sealed class Field(Board board, Fighter fighter, int position) : IBuffAttachable
{
    readonly TriggerList _triggerables = new();

    public Board Board { get; } = board;

    /// <summary>Whose side it belongs to.</summary>
    public Fighter Fighter { get; } = fighter;

    public int Position { get; } = position;

    public Card? Card { get; private set; }

    /// <summary>False while the position is locked.</summary>
    public bool CanPlayCard { get; set; } = true;

    Server Server => Fighter.Server;

    /// <summary>A card that stands here from the start: it has not entered, so nothing reacts to it.</summary>
    internal void Initialize(FieldInitData data)
    {
        Card = new Card(this, data.SkinId);
        if (data.ModifiyInit) Card.Initialize(data.Health, data.Attack);
    }

    /// <summary>An open, empty position takes any card; a guard that may be replaced makes way for another guard.</summary>
    public bool IsCanPutOnCard(int skinId)
    {
        if (Card is null) return CanPlayCard;
        return Card.CanReplace && Card.Cfg.Type == CardType.Guard && Server.Tables.CardOfSkin(skinId).Type == CardType.Guard;
    }

    public void PlayCard(int skinId)
    {
        Card = new Card(this, skinId);
        Server.Render(new RenderPlayCard(Fighter.PlayerId, Position, skinId));
        Card.Enter(this);
    }

    /// <summary>Back to its owner's hand, whatever the hand already holds; its price is not paid back.</summary>
    public void ReCallCard()
    {
        if (Card is not { } card) return;
        card.Exit();
        card.Fighter.Hands.Add(card.SkinId);
        if (Server.IsWatched) Server.Render(new RenderReCallFromField(card, Position));
        Card = null;
    }

    internal void CardDeath(Card card)
    {
        Card = null;
        Fighter.CardDeath(card.SkinId);
    }

    /// <summary>Sets the links of position and card only.</summary>
    internal void MoveCard(Card? card)
    {
        Card = card;
        card?.Move(this);
    }

    /// <summary>0 is the front row.</summary>
    public int PositionToRow() => Position & 1;

    public int PositionToColumn() => Position % Board.FighterFieldNum / 2;

    public int PositionToAbsoluteRow() => Position / Board.FighterFieldNum * 2 + (Position & 1);

    /// <summary>-1 for a position of the front row.</summary>
    public int GetFrontPosition() => (Position & 1) == 1 ? Position - 1 : -1;

    /// <summary>-1 for a position of the back row.</summary>
    public int GetBackPosition() => (Position & 1) == 0 ? Position + 1 : -1;

    public void CalcDuration(long playerId)
    {
        _triggerables.CountDownNewestFirst(playerId);
        Card?.CalcDuration(playerId);
    }

    public void AddBuff(Buff buff) { }

    public void RemoveBuff(Buff buff) { }

    public void AddTrigger(ITriggerable triggerable) => _triggerables.Add(triggerable);

    public void RemoveTrigger(ITriggerable triggerable) => _triggerables.Remove(triggerable);

    void ITriggerAttachable.Trigger(CardSkillCfg.TriggerTimeType type) =>
        throw new InvalidOperationException("格子不应该成为触发器");

    internal void AddTo(ref StateHash hash)
    {
        hash.Add(CanPlayCard);
        _triggerables.AddTo(ref hash);
        if (Card is null) hash.Add(0);
        else Card.AddTo(ref hash);
    }
}
