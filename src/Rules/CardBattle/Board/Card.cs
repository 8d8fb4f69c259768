using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Skills;
using static Kelvarin.Rules.CardSkillCfg;
using PropertyType = Script.UI.CardBattle.Renderers.PropertyType;

namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>A card on the board. Hand, deck and graveyard hold only skin ids: each play makes a new card with a new skill.</summary>
public sealed class Card : IBuffAttachable, IBeAttackedable, IBeHurtable
{
    readonly TriggerList _triggerables = new();
    readonly List<Buff> _buffs = [];
    int _health;
    int _attack;
    bool _isLeaving;

    internal Card(Field field, int skinId)
    {
        Field = field;
        SkinId = skinId;
        Cfg = Server.Tables.CardOfSkin(skinId);
        _health = Cfg.Hp;
        _attack = Cfg.Attack;
        Skill = CardSkillMap.CreateSkill(this);
    }

    public CardCfg Cfg { get; }

    public int SkinId { get; }

    public Field Field { get; private set; }

    public Fighter Fighter => Field.Fighter;

    public Skill Skill { get; }

    public bool CanAttack { get; set; } = true;

    /// <summary>False for a card that skills which leave a mark cannot choose.</summary>
    public bool CanBeMark { get; set; } = true;

    /// <summary>False for a guard that no other guard can relieve.</summary>
    public bool CanReplace { get; set; } = true;

    Server Server => Field.Fighter.Server;

    /// <summary>Never below 0. The card dies as soon as it gets there.</summary>
    public int Health
    {
        get => _health;
        set
        {
            int change = Math.Max(0, value) - _health;
            if (change == 0) return;
            _health += change;
            if (Server.IsWatched) Server.Render(new RenderPropertyModify(this, Field.Position, PropertyType.Health, change));
            if (_health == 0) Death();
        }
    }

    /// <summary>Never below 0.</summary>
    public int Attack
    {
        get => _attack;
        set
        {
            int change = Math.Max(0, value) - _attack;
            if (change == 0) return;
            _attack += change;
            if (Server.IsWatched) Server.Render(new RenderPropertyModify(this, Field.Position, PropertyType.Attack, change));
        }
    }

    /// <summary>Whether the card has a buff, other than a link that it cast itself.</summary>
    public bool HasMark => _buffs.Count > 0 || _triggerables.HasMark();

    /// <summary>
    /// Like <see cref="HasMark"/>, but without the buffs that it only holds for another card, which the player can't see.
    /// </summary>
    public bool ShowsMark => _buffs.Count > 0 || _triggerables.HasBuffOn(this);

    /// <summary>Whether the card can be marked and has no mark yet.</summary>
    public bool IsUnmarked => CanBeMark && !HasMark;

    public bool IsGuard => Cfg.Type == CardType.Guard;

    internal void Initialize(int health, int attack) => (_health, _attack) = (health, attack);

    internal void Enter(Field field)
    {
        Field = field;
        if (Skill.TriggerTime is TriggerTimeType.WhenEnter or TriggerTimeType.WhenTurnBegin or TriggerTimeType.WhenEnterSelfTurn)
            Skill.Trigger();
        Server.Trigger(TriggerTimeType.WhenHasCardEnter);
    }

    internal void Exit()
    {
        _isLeaving = true;
        Server.Trigger(TriggerTimeType.WhenHasCardExit);
        _triggerables.DetachBuffs();
        if (_buffs.Count > 0)
        {
            foreach (var buff in _buffs.ToArray()) buff.RemoveAttacher(this);
        }
        _triggerables.Clear();
        _buffs.Clear();
        Skill.Caller?.RemoveTrigger(Skill);
    }

    internal void Move(Field field) => Field = field;

    void Death()
    {
        // Its own last skill may heal and hurt it again, and a blow may still reach a card that was recalled.
        if (_isLeaving) return;
        _isLeaving = true;
        Trigger(TriggerTimeType.WhenDeath);
        Exit();
        if (Server.IsWatched) Server.Render(new RenderCardDeath(this, Field.Position));
        Field.CardDeath(this);
        Server.Trigger(TriggerTimeType.WhenHasCardDeath);
    }

    public void Trigger(TriggerTimeType type) => _triggerables.FireNewestFirst(type);

    public void AddTrigger(ITriggerable triggerable) => _triggerables.Add(triggerable);

    public void RemoveTrigger(ITriggerable triggerable) => _triggerables.Remove(triggerable);

    public void AddBuff(Buff buff) => _buffs.Add(buff);

    public void RemoveBuff(Buff buff) => _buffs.Remove(buff);

    public void CalcDuration(long playerId) => _triggerables.CountDownOldestFirst(playerId);

    internal void UseSkill(UseSkill operation)
    {
        if (Skill is ActiveSkill skill) skill.Use(operation);
        else Server.Refuse($"卡牌{Cfg.Name}的技能不是主动技能");
    }

    /// <summary>All strikes of the card's attack. A card that dies in its own attack completes it from where it stood.</summary>
    public void DoAttack()
    {
        if (!CanAttack || Attack == 0) return;
        var context = Server.AttackContext;
        context.ReSet(this);
        Trigger(TriggerTimeType.BeforeAttack);
        for (int strike = 0; strike < context.AttackTimes; strike++)
        {
            GetAttackTarget(context);
            Trigger(TriggerTimeType.AfterChoseTarget);
            if (context.AttackPower == 0 || context.Targets.Count == 0) return;
            Strike(context.Targets);
            context.ReSetAttack(Attack);
        }
    }

    void Strike(List<IBeAttackedable> targets)
    {
        if (Server.IsWatched)
        {
            var positions = targets.ConvertAll(t => t is Card card ? card.Field.Position : ((Crystal)t).Position);
            Server.Render(new RenderAttack(this, Field.Position, [.. targets], positions));
        }
        if (targets.Count == 1)
        {
            DoAttack(targets[0]);
            return;
        }
        // A nested attack would overwrite the list.
        foreach (var target in targets.ToArray()) DoAttack(target);
    }

    void DoAttack(IBeAttackedable target)
    {
        target.BeAttack();
        Trigger(TriggerTimeType.AfterAttack);
    }

    /// <summary>The first card of the column ahead; behind an empty one lies the crystal, which guards leave alone.</summary>
    void GetAttackTarget(AttackContext context)
    {
        context.Targets.Clear();
        int column = Field.PositionToColumn();
        foreach (var card in Field.Board.GetColumnCards(Fighter, Camp.Enemy, column))
        {
            context.Targets.Add(card);
            return;
        }
        if (!IsGuard) context.Targets.Add(Server.NextTurnFighter.Crystals[column]);
    }

    public void BeAttack()
    {
        Trigger(TriggerTimeType.BeforeBeAttacked);
        Server.HurtContext.Set(Server.AttackContext.Attacker, Server.AttackContext.AttackPower, ignorePassive: false, isStrike: true);
        BeHurt();
        Trigger(TriggerTimeType.AfterBeAttacked);
    }

    /// <summary>Applies the current damage; negative damage heals.</summary>
    public void BeHurt()
    {
        Trigger(TriggerTimeType.BeforeBeHurt);
        Health -= Server.HurtContext.Damage;
        Trigger(TriggerTimeType.AfterBeHurt);
    }

    internal void AddTo(ref StateHash hash)
    {
        hash.Add(SkinId);
        hash.Add(_health);
        hash.Add(_attack);
        hash.Add((CanAttack ? 1 : 0) | (CanBeMark ? 2 : 0) | (CanReplace ? 4 : 0));
        Skill.AddTo(ref hash);
        _triggerables.AddTo(ref hash);
        foreach (var buff in _buffs) buff.AddTo(ref hash);
    }

    public override string ToString() => $"{Cfg.Name}[{Field.Position}]";
}
