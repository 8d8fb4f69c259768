using Kelvarin.Rules;
using Script.UI.CardBattle.Servers.Battlefields;
using static Kelvarin.Rules.CardSkillCfg;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>What one card can do, from its entry until it leaves the board.</summary>
public abstract class Skill : ITriggerable
{
    List<ITriggerAttachable>? _attachers;

    protected Skill(Card owner)
    {
        Owner = owner;
        Cfg = Server.Tables.Skills[owner.Cfg.Id] ?? throw new KeyNotFoundException($"no skill row for card {owner.Cfg.Id}");
        Caller = GetSKillCaller();
        Caller.AddTrigger(this);
    }

    public Card Owner { get; }

    public CardSkillCfg Cfg { get; }

    public TriggerTimeType TriggerTime => Cfg.TriggerTime;

    public Card Releaser => Owner;

    public ITriggerAttachable Caller { get; }

    public List<ITriggerAttachable> Attachers => _attachers ??= [Owner];

    /// <summary>A silent skill neither acts nor can be used.</summary>
    public bool IsSilent { get; set; }

    protected Server Server => Owner.Field.Fighter.Server;
    protected Board Board => Owner.Field.Board;
    protected Fighter Fighter => Owner.Field.Fighter;
    protected Fighter Enemy => Fighter.Enemy;
    protected CardSequence OwnCards => Board.GetFighterCards(Fighter);
    protected CardSequence EnemyCards => Board.GetFighterCards(Enemy);
    protected CardSequence AllCards => Board.GetAllCards();
    protected int Column => Owner.Field.PositionToColumn();

    public abstract void Trigger();

    /// <summary>Runs for every card on the board at the start of each turn, before anything triggers.</summary>
    internal virtual void WhenTurnBegin(long playerId) { }

    /// <summary>Where a skill or buff of that time registers, so that it is called; null for the card it lies on.</summary>
    internal static ITriggerAttachable? SharedCaller(TriggerTimeType time, Card releaser) => time switch
    {
        TriggerTimeType.WhenTurnBegin or TriggerTimeType.WhenHasCardEnter or TriggerTimeType.WhenHasCardExit
            or TriggerTimeType.WhenHasCardDeath => releaser.Fighter.Server,
        TriggerTimeType.WhenEnterSelfTurn => releaser.Fighter,
        _ => null,
    };

    ITriggerAttachable GetSKillCaller() => SharedCaller(Cfg.TriggerTime, Owner) ?? Owner;

    protected void Hurt(Card target, int damage, bool ignorePassive = false)
    {
        Server.HurtContext.Set(Owner, damage, ignorePassive);
        target.BeHurt();
    }

    internal virtual void AddTo(ref StateHash hash) => hash.Add(IsSilent);
}
