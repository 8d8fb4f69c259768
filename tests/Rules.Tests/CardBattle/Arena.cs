using Kelvarin.Battles;
using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Tests;

/// <summary>
/// A battle on a prepared board in which operations act at once. Player 1 has the positions 0 to 5 and the turn, player 2 the others.
/// Every card costs 1 and is 2/5 (attack/health), so that no case depends on the game's own numbers; 43 is 1/5.
/// </summary>
sealed class Arena : Agent
{
    /// <summary>Cards without a skill.</summary>
    public const int Vanguard = 53, Guard = 54;

    public readonly Recorder Seen;

    Arena(BattleInitData setup, BattleTables tables, Recorder recorder)
        : base(1, setup, new BattleHost(tables, recorder.Clock) { Log = recorder })
    {
        Seen = recorder;
        SetRender(recorder);
    }

    static BattleTables Plain() => Tables.Battle with
    {
        Cards = new CardCfgs
        {
            _table = [.. Tables.Battle.Cards.Table.Select(c => new CardCfg
            {
                Id = c.Id, Name = c.Name, Type = c.Type, Property = c.Property, Price = 1, Attack = c.Id == 43 ? 1 : 2, Hp = 5,
            })],
        },
    };

    /// <summary>Cards as "position:card" or "position:card/attack/health". The first turn has begun, and cards fight at its end.</summary>
    public static Arena With(string board, params int[] hand)
    {
        var arena = Fresh(board, s => (s.NoPickState, s.Round, s.Fighters[0].Hands) = (true, 1, [.. hand]));
        arena.Do(new EndChose(), new TurnBegin(100));
        return arena;
    }

    /// <summary>A battle of which nothing has happened yet.</summary>
    public static Arena Fresh(string board = "", Action<BattleInitData>? change = null, Action<CardCfg>? changeCards = null)
    {
        FighterInitData Fighter(int id) => new()
        {
            PlayerId = id,
            Type = (FighterType)(id - 1),
            Decks = [53, 53, 53, 54, 54, 54],
            InitStamina = 20,
            StaminaUnLocked = 20,
            StaminaLimit = 40,
            StaminaUnLockUnit = 1,
        };
        var setup = new BattleInitData { Seed = 7, Offensive = 1, Fighters = [Fighter(1), Fighter(2)] };
        foreach (string card in board.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            int[] n = [.. card.Split(':', '/').Select(int.Parse)];
            int[] values = n.Length > 2 ? n[2..] : [2, 5];
            setup.Fields.Add(new() { FieldId = n[0], SkinId = n[1], ModifiyInit = true, Attack = values[0], Health = values[1] });
        }
        change?.Invoke(setup);
        var tables = Plain();
        foreach (var card in tables.Cards.Table) changeCards?.Invoke(card);
        return new Arena(setup, tables, new Recorder());
    }

    protected override void Dispatch(Operation operation) => Server.Handle(operation);

    public Arena Do(params Operation[] operations)
    {
        foreach (var operation in operations) Handle(operation);
        return this;
    }

    /// <summary>
    /// Steps apart by semicolons: "play CARD POSITION", "use POSITION TARGET...", "end" of the turn with its fight, "begin" of the next.
    /// With <paramref name="checksRefusals"/>, exactly the steps that start with "!" must be refused.
    /// </summary>
    public Arena Play(string steps, bool checksRefusals = false)
    {
        foreach (string step in steps.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            string[] words = step.TrimStart('!').Split(' ');
            int errors = Seen.Errors.Count;
            int[] n = [.. words.Skip(1).Select(int.Parse)];
            long player = Server.TurnFighter.PlayerId;
            Do(words[0] switch
            {
                "play" => new PlayCard(player, n[0], n[1]),
                "use" => Skill(player, n[0], n[1..]),
                "end" => new EndTurn(player),
                "begin" => new TurnBegin(100),
                _ => throw new ArgumentException(step),
            });
            if (checksRefusals && Seen.Errors.Count > errors != step.StartsWith('!'))
                Assert.Fail($"\"{step}\" of \"{steps}\" was {(step.StartsWith('!') ? "accepted" : $"refused: {Seen.Errors[^1]}")}");
        }
        return this;
    }

    UseSkill Skill(long player, int position, int[] targets)
    {
        var chosers = ((ActiveSkill)Server.Board[position].Card!.Skill).GetChoser();
        List<SkillParameter> parameters = [];
        for (int i = 0; i < targets.Length; i++)
        {
            parameters.Add(chosers[i].MakeSkillParameter());
            chosers[i].Picks(parameters[i])!.Add(targets[i]);
        }
        return new UseSkill(player, position, parameters);
    }

    /// <summary>Every card as "position attack/health", then whatever isn't as it was at the start.</summary>
    public string State
    {
        get
        {
            List<string> parts = [];
            foreach (var place in Server.Board)
            {
                if (!place.CanPlayCard) parts.Add($"{place.Position} locked");
                if (place.Card is not { } card) continue;
                parts.Add($"{place.Position} {card.Attack}/{card.Health}" + (card.CanAttack ? "" : " disarmed")
                    + (card.CanReplace ? "" : " held") + (card.Skill.IsSilent ? " silent" : "") + (card.CanBeMark ? "" : " immune"));
            }
            foreach (var fighter in Server.Fighters.Values)
            {
                string crystals = string.Join("", fighter.Crystals.Select(c => c.Health));
                if (crystals != "333") parts.Add($"crystals{fighter.PlayerId} {crystals}");
                var back = fighter.Hands.Where(c => c is not (Vanguard or Guard)).ToList();
                if (back.Count > 0) parts.Add($"hand{fighter.PlayerId} {string.Join("+", back)}");
            }
            return string.Join(", ", parts);
        }
    }
}

/// <summary>Writes down what a seat shows and logs.</summary>
sealed class Recorder : IBattleStage, IBattleLog
{
    public readonly SimulatedClock Clock = new();
    public readonly List<IRenderable> Events = [];
    public readonly List<string> Errors = [];

    /// <summary>Sees each event as it is made, like a computer opponent.</summary>
    public IRenderer? Follower;

    /// <summary>Kinds of the events since the last call.</summary>
    public string Take()
    {
        string kinds = string.Join(" ", Events.Select(e => e.GetType().Name["Render".Length..]));
        Events.Clear();
        return kinds;
    }

    public void Initialize(Agent agent) { }

    public void Render(IRenderable renderable)
    {
        Events.Add(renderable);
        if (Follower is not null) renderable.Rendering(Follower);
    }

    public void Trigger(IRenderable played) { }
    public void Info(string text) { }
    public void Error(string text) => Errors.Add(text);
}
