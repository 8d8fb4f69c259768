using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Skills;

namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>One side of a battle.</summary>
public sealed class Fighter : ITriggerAttachable
{
    /// <summary>The draw at the start of a turn fills the hand up to this many cards.</summary>
    public const int HandLimit = 4;

    /// <summary>Cards that a player may swap for random others of the deck in the opening pick.</summary>
    public const int SwapLimit = 2;

    readonly FighterInitData _initData;
    readonly TriggerList _triggerables = new();
    int _staminaUnLocked;
    int _stamina;

    internal Fighter(Server server, FighterInitData initData)
    {
        Server = server;
        _initData = initData;
        _stamina = initData.InitStamina;
        _staminaUnLocked = initData.StaminaUnLocked;
        Decks = [.. initData.Decks];
        Hands = [.. initData.Hands];
        Crystals = new Crystal[initData.Crystals.Count];
        for (int i = 0; i < Crystals.Length; i++) Crystals[i] = new Crystal(this, i, initData.Crystals[i]);
    }

    public Server Server { get; }

    public long PlayerId => _initData.PlayerId;

    public FighterType Type => _initData.Type;

    public int FieldOffset => (int)Type * Board.FighterFieldNum;

    public Fighter Enemy => Server.TurnFighter == this ? Server.NextTurnFighter : Server.TurnFighter;

    /// <summary>The opening pick is settled.</summary>
    public bool IsPicked { get; private set; }

    /// <summary>Skin ids, top first.</summary>
    public List<int> Decks { get; private set; }

    public List<int> Hands { get; private set; }

    /// <summary>One a column.</summary>
    public Crystal[] Crystals { get; }

    /// <summary>Skin ids in order of death.</summary>
    public List<int> Graveyard { get; } = [];

    /// <summary>Action points left in this turn; below 0 when the cards on the board cost more than there is.</summary>
    public int Stamina
    {
        get => _stamina;
        set
        {
            int change = value - _stamina;
            if (change == 0) return;
            _stamina = value;
            if (Server.IsWatched) Server.Render(new RenderStaminaModify(PlayerId, change));
        }
    }

    public int StaminaUnLocked
    {
        get => _staminaUnLocked;
        private set
        {
            int change = value - _staminaUnLocked;
            if (change == 0) return;
            _staminaUnLocked = value;
            if (Server.IsWatched) Server.Render(new RenderUnLockedStaminaModify(PlayerId, change));
        }
    }

    /// <summary>Why this side has lost. Null while it plays on, and if it gave up.</summary>
    public EndReason? Loss { get; private set; }

    public ReadOnlySpan<int> GetPositions() => Server.Board.GetFighterPositions(this);

    public int RelativelyRow2Absolute(int row) => row + Board.FighterRowNum * (int)Type;

    /// <summary>Takes an opening hand of four and the rest of the deck, which together are the cards dealt.</summary>
    internal void ChoseCard(ChoseCard operation)
    {
        if (IsPicked)
        {
            Server.Refuse($"玩家{PlayerId}重复选牌");
            return;
        }
        if (operation.Picks.Count != HandLimit || !SameCards([.. operation.Picks, .. operation.Decks], Decks))
        {
            Server.Refuse($"玩家{PlayerId}选择的卡牌不在牌组中");
            return;
        }
        Pick([.. operation.Picks], [.. operation.Decks]);
    }

    /// <summary>A fighter who has not picked keeps the top of the deck.</summary>
    internal void AutoChoseCard()
    {
        if (IsPicked || Server.Agent.InitData.NoPickState) return;
        int number = Math.Min(HandLimit, Decks.Count);
        Pick([.. Hands, .. Decks[..number]], Decks[number..]);
    }

    void Pick(List<int> hands, List<int> decks)
    {
        IsPicked = true;
        Hands = hands;
        Decks = decks;
        if (Server.IsWatched) Server.Render(new RenderChoseCard(PlayerId, [.. hands]));
    }

    static bool SameCards(List<int> cards, List<int> others)
    {
        if (cards.Count != others.Count) return false;
        cards.Sort();
        List<int> sorted = [.. others];
        sorted.Sort();
        return cards.SequenceEqual(sorted);
    }

    internal void PlayCard(PlayCard operation)
    {
        int position = operation.Position, skinId = operation.SkinId;
        if (!Server.Board.IsFighterField(this, position))
        {
            Server.Refuse($"格子:{position}不需要玩家:{PlayerId}");
        }
        else if (!Hands.Contains(skinId))
        {
            Server.Refuse($"玩家{PlayerId}没有对应手牌:{skinId}");
        }
        else if (!Server.Board.IsCanPutCardTo(position, skinId))
        {
            Server.Refuse($"位置{position}不能放入卡牌:{skinId}");
        }
        else if (Server.Tables.CardOfSkin(skinId).Price is var price && Stamina < price)
        {
            Server.Refuse($"玩家{PlayerId}体力不足:{price}");
        }
        else
        {
            Stamina -= price;
            Hands.Remove(skinId);
            Server.Board.PlayCard(position, skinId);
        }
    }

    internal void UseSkill(UseSkill operation)
    {
        if (!Server.Board.IsFighterField(this, operation.Position) || Server.Board[operation.Position].Card is not { } card)
            Server.Refuse("对应位置没有卡牌");
        else
            card.UseSkill(operation);
    }

    internal void OnTurnBegin(int round)
    {
        Trigger(CardSkillCfg.TriggerTimeType.WhenEnterSelfTurn);
        if (round == 1)
        {
            // The side that moves first gets no draw and no new action points in that turn.
            DrawCard(Server.Agent.InitData.Compensation);
            return;
        }
        StaminaUnLocked = Math.Min(_initData.StaminaLimit, StaminaUnLocked + _initData.StaminaUnLockUnit);
        int upkeep = 0;
        foreach (var card in Server.Board.GetFighterCards(this)) upkeep += card.Cfg.Price;
        Stamina = StaminaUnLocked - upkeep;
        DrawCard();
    }

    void DrawCard(List<int> cards)
    {
        if (cards.Count == 0) return;
        Hands.AddRange(cards);
        if (Server.IsWatched) Server.Render(new RenderDrawCard(PlayerId, [.. cards], false));
    }

    void DrawCard()
    {
        int number = Math.Min(Decks.Count, HandLimit - Hands.Count);
        if (number <= 0) return;
        for (int i = 0; i < number; i++) Hands.Add(Decks[i]);
        if (Server.IsWatched) Server.Render(new RenderDrawCard(PlayerId, Decks[..number], true));
        Decks.RemoveRange(0, number);
    }

    /// <summary>A card of the graveyard comes back to the hand.</summary>
    internal void Resurrection(int index)
    {
        int skinId = Graveyard[index];
        Graveyard.RemoveAt(index);
        Hands.Add(skinId);
        if (Server.IsWatched) Server.Render(new RenderDrawCard(PlayerId, [skinId], false));
    }

    internal void CardDeath(int skinId)
    {
        Graveyard.Add(skinId);
        CheckAlive();
    }

    /// <summary>A blow on an empty crystal costs each of the others a point.</summary>
    internal void CrystalResonance(Crystal hit)
    {
        List<int>? positions = Server.IsWatched ? [] : null;
        foreach (var crystal in Crystals)
        {
            if (crystal != hit && crystal.Resonate()) positions?.Add(crystal.Position);
        }
        if (positions is not null) Server.Render(new RenderCrystalResonance(PlayerId, positions));
    }

    /// <summary>A side loses when it has too many empty crystals or no cards left anywhere.</summary>
    public bool IsAlive() => !HasLostCrystals && HasCards;

    bool HasLostCrystals
    {
        get
        {
            int empty = 0;
            foreach (var crystal in Crystals)
            {
                if (crystal.IsEmpty) empty++;
            }
            return empty >= Server.Agent.InitData.EmptyCrystalLimit;
        }
    }

    bool HasCards => Hands.Count > 0 || Decks.Count > 0 || Server.Board.IsFighterHasEnterCard(this);

    internal void CheckAlive()
    {
        if (IsAlive()) return;
        Loss ??= HasLostCrystals ? EndReason.Crystals : EndReason.Cards;
        Server.FighterLost(this);
    }

    public void Trigger(CardSkillCfg.TriggerTimeType type) => _triggerables.FireOldestFirst(type);

    public void AddTrigger(ITriggerable triggerable) => _triggerables.Add(triggerable);

    public void RemoveTrigger(ITriggerable triggerable) => _triggerables.Remove(triggerable);

    internal void AddTo(ref StateHash hash)
    {
        hash.Add(PlayerId);
        hash.Add(_stamina);
        hash.Add(_staminaUnLocked);
        hash.Add(IsPicked);
        hash.Add(Loss is { } loss ? (int)loss : -1);
        hash.Add(Decks);
        hash.Add(Hands);
        hash.Add(Graveyard);
        foreach (var crystal in Crystals) hash.Add(crystal.Health);
        _triggerables.AddTo(ref hash);
    }
}
