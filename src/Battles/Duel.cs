using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;
using MatchType = Kelvarin.Rules.MatchType;

namespace Kelvarin.Battles;

/// <summary>A battle between two computer players, played in simulated time.</summary>
public sealed class Duel : AIAgent
{
    /// <summary>The player who moves first.</summary>
    public const int First = 1;
    public const int Second = 2;

    /// <summary>What a deck of a normal match holds.</summary>
    public static readonly DeckCardLimt DeckLimit = Tables.Load<DuelCfg>().DecksCardLimt[MatchType.Sport.ToIndex()];

    static readonly BattleInitData Setup = Tables.Load<CardBattleInitCfgs>()[MatchType.Sport]!;

    static readonly int[] Vanguards = Playable(CardType.Vanguard);
    static readonly int[] Guards = Playable(CardType.Guard);

    readonly SimulatedClock _clock;
    readonly bool _usesAllSkills;

    Duel(BattleInitData setup, SimulatedClock clock, int seed, bool usesAllSkills)
        : base(First, setup, new BattleHost(Tables.Battle, clock))
    {
        _clock = clock;
        _usesAllSkills = usesAllSkills;
        Choices = new BattleRandom(~seed);
    }

    /// <summary>A battle with random decks.</summary>
    /// <param name="usesAllSkills">The players also use the skills that the game's computer opponent leaves alone.</param>
    public static Duel New(int seed, bool usesAllSkills)
    {
        var random = new BattleRandom(seed);
        return New(seed, usesAllSkills, [RandomDeck(random), RandomDeck(random)]);
    }

    /// <summary>A battle between two given decks, which are shuffled.</summary>
    public static Duel Between(List<int> first, List<int> second, int seed)
    {
        var random = new BattleRandom(seed);
        List<int>[] decks = [[.. first], [.. second]];
        foreach (var deck in decks) random.Shuffle(deck);
        return New(seed, usesAllSkills: false, decks);
    }

    static Duel New(int seed, bool usesAllSkills, List<int>[] decks)
    {
        var setup = Setup.Copy();
        setup.Seed = seed;
        setup.Offensive = First;
        for (int i = 0; i < 2; i++)
        {
            setup.Fighters[i].PlayerId = First + i;
            setup.Fighters[i].Type = (FighterType)i;
            setup.Fighters[i].Decks = decks[i];
        }
        return new Duel(setup, new SimulatedClock(), seed, usesAllSkills);
    }

    /// <summary>Runs the battle to its end, which must come: the last round ends it.</summary>
    public void Play()
    {
        Start();
        while (!Server.IsOver && _clock.Step()) { }
        Stop();
    }

    /// <summary>Who lost, 0 after a tie.</summary>
    public long Loser => Server.LosterId;

    protected override AI NewComputer(Fighter fighter) => new Player(this, fighter);

    public static List<int> RandomDeck(BattleRandom random)
    {
        while (true)
        {
            List<int> deck = [.. Draw(Vanguards, DeckLimit.VanguardNum, random), .. Draw(Guards, DeckLimit.GuardNum, random)];
            if (deck.Sum(id => Tables.Battle.Cards[id]!.Price) > DeckLimit.ApCost) continue;
            random.Shuffle(deck);
            return deck;
        }
    }

    static List<int> Draw(int[] cards, int number, BattleRandom random)
    {
        List<int> all = [.. cards];
        random.Shuffle(all);
        return all[..number];
    }

    static int[] Playable(CardType type) =>
        [.. Tables.Battle.Cards.Table.Where(c => c.Type == type && !c.IsFiller).Select(c => c.Id)];

    sealed class Player(Duel duel, Fighter fighter) : AI(duel, fighter)
    {
        protected override List<SkillParameter>? ChoseTargets(ActiveSkill skill)
        {
            if (!duel._usesAllSkills || RandomTargets.IsPlayedByComputer(skill)) return base.ChoseTargets(skill);
            // Cards first: a skill may cost the points that they need.
            bool canPlay = Fighter.Hands.Exists(card => Tables.CardOfSkin(card).Price <= Fighter.Stamina);
            return canPlay ? null : RandomTargets.Draw(skill, Choices);
        }
    }
}
