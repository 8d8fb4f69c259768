/*
 * Tells one duel as lines of text while it is being played. Print connects the object to the duel
 * as its renderer, starts the battle and, once Play returns, adds the hash of the final state. In
 * between, Render lets each event call back the HandleRendering overload for its type, and most
 * overloads write through Tell. The helpers at the end turn ids, positions and targets into words,
 * and those that need the board read it as it stands at that moment.
 */
using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Battles;

/// <summary>Tells a battle in words, in the order of its events.</summary>
sealed class Story(Duel duel, TextWriter output) : IBattleStage, IRenderer
{
    static readonly string[] Columns = ["left", "middle", "right"];

    /// <summary>
    /// Fetched from the server at each use, so the helpers see the current cards and not those from
    /// the start.
    /// </summary>
    Board Board => duel.Server.Board;

    public static void Print(int seed)
    {
        var duel = Duel.New(seed, usesAllSkills: true);
        Console.WriteLine($"Battle {seed}");
        // The renderer needs the duel and the duel needs the renderer, so the duel is built first
        // and connected here, before Play raises any events.
        duel.SetRender(new Story(duel, Console.Out));
        duel.Play();
        Console.WriteLine($"Final state {duel.Server.StateHash:X16}");
    }

    public void Initialize(Agent agent) { }

    public void Render(IRenderable renderable) => renderable.Rendering(this);

    void IBattleStage.Trigger() { }

    void Tell(string line) => output.WriteLine($"  {line}");

    public void HandleRendering(RenderChoseCard chose) => Tell($"{Side(chose.PlayerId)} starts with {Cards(chose.Cards)}");

    /// <summary>
    /// The board is drawn at the start of a turn only; later changes in the turn appear just as
    /// single lines.
    /// </summary>
    public void HandleRendering(RenderTurnStart start)
    {
        output.WriteLine();
        output.WriteLine($"Turn {start.Round}: {Side(start.PlayerId)}");
        DrawBoard();
    }

    public void HandleRendering(RenderDrawCard draw) =>
        Tell($"{Side(draw.PlayerId)} {(draw.FromDecks ? "draws" : "is given")} {Cards(draw.Cards)}");

    public void HandleRendering(RenderAutoFight fight) => Tell($"the cards of {Side(fight.PlayerId)} attack");

    public void HandleRendering(RenderPlayCard play) => Tell($"{Side(play.PlayerId)} plays {CardOf(play.SkinId)} {Place(play.Position)}");

    public void HandleRendering(RenderReCallFromField recall) => Tell($"{recall.Card.Cfg.Name} goes back to the hand");

    public void HandleRendering(RenderMoveCard move) => Tell($"{Place(move.OldPosition)} and {Place(move.NewPosition)} change places");

    public void HandleRendering(RenderAttack attack) => Tell($"  {attack.Attacker.Cfg.Name} strikes {string.Join(", ", attack.Targets.Select(Name))}");

    public void HandleRendering(RenderCardDeath death) => Tell($"    {death.Card.Cfg.Name} dies");

    /// <summary>
    /// Cards are told with the name of the property in lower case and a signed change, such as
    /// "attack +2" or "health -1". Anything else that can be hurt reads "loses a point", whatever
    /// the value.
    /// </summary>
    public void HandleRendering(RenderPropertyModify modify)
    {
        string now = modify.BeHurtable switch
        {
            Card card => $"{card.Cfg.Name} {modify.Property.ToString().ToLowerInvariant()} {modify.Value:+0;-0}",
            _ => $"{Name(modify.BeHurtable)} loses a point",
        };
        Tell($"    {now}");
    }

    /// <summary>
    /// Without positions the line ends in "none"; otherwise each position is a column number, so 1
    /// reads "middle".
    /// </summary>
    public void HandleRendering(RenderCrystalResonance resonance) =>
        Tell($"    the empty crystal passes the blow on to {(resonance.Positions.Count == 0 ? "none" : string.Join(" and ", resonance.Positions.Select(p => Columns[p])))}");

    /// <summary>
    /// The exclamation mark relies on the card still being at its position when this event is told;
    /// an empty place would throw here.
    /// </summary>
    public void HandleRendering(RenderUseSkill use) =>
        Tell($"{Board[use.Position].Card!.Cfg.Name} uses its skill on {string.Join(" and ", use.Parameters.Select(Target))}: {use.Cfg.Describe}");

    public void HandleRendering(RenderTriggerPassiveSkill trigger) => Tell($"    {trigger.Skill.Owner.Cfg.Name}: {trigger.Skill.Cfg.Describe}");

    /// <summary>
    /// The positions are places on the board, not columns, so they go through Place. An empty list
    /// reads "nobody".
    /// </summary>
    public void HandleRendering(RenderBuffAttach attach) =>
        Tell($"    {Kind(attach.Buff)} on {(attach.AttacherPositions.Count == 0 ? "nobody" : string.Join(", ", attach.AttacherPositions.Select(Place)))}");

    public void HandleRendering(RenderBuffDetach detach) => Tell($"    {Kind(detach.Buff)} ends");

    public void HandleRendering(RenderBuffTrigger trigger) => Tell($"    {trigger.Buff.Cfg.Describe}");

    public void HandleRendering(RenderGameOver over)
    {
        output.WriteLine();
        // A loser id of 0 is a tie. It is tested first because Side knows only two answers.
        output.WriteLine(over.LosterId == 0 ? "A tie." : $"{Side(over.LosterId)} has lost.");
    }

    void DrawBoard()
    {
        DrawFighter(duel.Server.Fighters[Duel.Second]);
        // Drawn from the top down: back row, front row, front row, back row. The rows that meet in
        // battle therefore lie next to each other, between the lines of the two fighters.
        foreach (int row in (int[])[3, 2, 0, 1])
        {
            var cards = new List<string>();
            // A place without a card still gets a dash, so that the columns keep their order. A
            // card with 3 attack and 5 health ends in "3/5".
            foreach (int position in Board.GetRowPositions(row)) cards.Add(Board[position].Card is { } card ? $"{card.Cfg.Name} {card.Attack}/{card.Health}" : "-");
            output.WriteLine($"    | {string.Join(" | ", cards)} |");
        }
        DrawFighter(duel.Server.Fighters[Duel.First]);
    }

    void DrawFighter(Fighter fighter) => output.WriteLine(
        $"    {Side(fighter.PlayerId)}: crystals {string.Join(" ", fighter.Crystals.Select(c => c.Health))}, hand {fighter.Hands.Count}, deck {fighter.Decks.Count}");

    /// <summary>
    /// Compares with First only, so every other id comes out as "Second".
    /// </summary>
    static string Side(long playerId) => playerId == Duel.First ? "First" : "Second";

    static string CardOf(int skinId) => Tables.Battle.CardOfSkin(skinId) is var card ? $"{card.Name} ({card.Price})" : "";

    static string Cards(List<int> skins) => string.Join(", ", skins.Select(CardOf));

    /// <summary>
    /// Whatever is not a Card must be a Crystal, or the cast throws. A new kind of target needs a
    /// case of its own here.
    /// </summary>
    static string Name(object target) => target is Card card ? card.Cfg.Name : $"the {Columns[((Crystal)target).Position]} crystal of {Side(((Crystal)target).Fighter.PlayerId)}";

    /// <summary>
    /// The part before the first full-width colon serves as a short name; a description without one
    /// is used whole.
    /// </summary>
    static string Kind(Buff buff) => buff.Cfg.Describe.Split('：')[0];

    /// <summary>
    /// Puts the side first, in lower case, then the column and the row, as in "second left back".
    /// Row 0 is the front.
    /// </summary>
    string Place(int position) => $"{Side(Board[position].Fighter.PlayerId).ToLowerInvariant()} {Columns[Board[position].PositionToColumn()]} {(Board[position].PositionToRow() == 0 ? "front" : "back")}";

    /// <summary>
    /// Tells only the first entry of each parameter and throws if its list is empty. Even rows are
    /// front rows on either side, so 0 and 2 both read "the front row". A kind of parameter not
    /// listed reads "nothing".
    /// </summary>
    string Target(SkillParameter parameter) => parameter switch
    {
        SkillCardParameter card => Board[card.Cards[0]].Card!.Cfg.Name,
        SkillFieldParameter field => Place(field.Fields[0]),
        SkillColumnParameter column => $"the {Columns[column.Columns[0]]} column",
        SkillRowParameter row => row.Rows[0] % 2 == 0 ? "the front row" : "the back row",
        _ => "nothing",
    };
}
