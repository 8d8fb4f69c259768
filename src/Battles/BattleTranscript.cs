/*
 * Writes a running account of a duel by serving as both its stage and its renderer. Print creates
 * the duel, installs the transcript and only then plays. Events arrive through Render, which hands
 * this object to the event so that the matching HandleRendering overload can write the text. What
 * an event doesn't carry, such as the owner of a position or the cards in a row, is looked up on
 * the duel's live board, so the words depend on the state at the moment of the call. Deeper
 * indentation marks the effects of a move.
 */
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Battles;

/// <summary>Tells a battle in words, in the order of its events.</summary>
sealed class BattleTranscript(Duel duel, TextWriter output) : IBattleStage, IRenderer
{
    /// <summary>
    /// Indexed from 0 to 2, by the column of a place and also by the position of a crystal.
    /// </summary>
    static readonly string[] Columns = ["left", "middle", "right"];

    Board Board => duel.Server.Board;

    public static void Print(int seed)
    {
        var duel = Duel.New(seed, usesAllSkills: true);
        Console.WriteLine($"Battle {seed}");
        // This has to come before Play, because the events are told while the battle runs and are
        // not replayed afterwards.
        duel.SetRender(new BattleTranscript(duel, Console.Out));
        duel.Play();
        Console.WriteLine($"Final state {duel.Server.StateHash:X16}");
    }

    public void Initialize(Agent agent) { }

    /// <summary>
    /// The event knows its own type, so it picks the overload; a new kind of event needs its own
    /// HandleRendering here.
    /// </summary>
    public void Render(IRenderable renderable) => renderable.Rendering(this);

    void IBattleStage.Trigger(IRenderable played) { }

    void Tell(string line) => output.WriteLine($"  {line}");

    public void HandleRendering(RenderChoseCard chose) => Tell($"{Side(chose.PlayerId)} starts with {Cards(chose.Cards)}");

    public void HandleRendering(RenderTurnStart start)
    {
        output.WriteLine();
        output.WriteLine($"Turn {start.Round}: {Side(start.PlayerId)}");
        DrawBoard();
    }

    public void HandleRendering(RenderDrawCard draw) =>
        Tell($"{Side(draw.PlayerId)} {(draw.FromDecks ? "draws" : "is given")} {Cards(draw.Cards)}");

    public void HandleRendering(RenderAutoFight fight) => Tell($"the cards of {Side(fight.PlayerId)} attack");

    public void HandleRendering(RenderPlayCard play) =>
        Tell($"{Side(play.PlayerId)} plays {CardOf(play.SkinId)} at {Place(play.Position)}");

    public void HandleRendering(RenderReCallFromField recall) => Tell($"{recall.Card.Cfg.Name} goes back to the hand");

    public void HandleRendering(RenderMoveCard move) => Tell($"{Place(move.OldPosition)} and {Place(move.NewPosition)} change places");

    public void HandleRendering(RenderAttack attack) =>
        Tell($"  {attack.Attacker.Cfg.Name} strikes {string.Join(", ", attack.Targets.Select(Name))}");

    public void HandleRendering(RenderCardDeath death) => Tell($"    {death.Card.Cfg.Name} dies");

    /// <summary>
    /// The order of the arms matters: the first takes only cards whose health changes, the second
    /// takes cards with any other property and shows their attack, and the last takes what is not a
    /// card. The format writes the sign out, so 3 reads "+3", -2 reads "-2" and 0 reads "+0".
    /// </summary>
    public void HandleRendering(RenderPropertyModify modify) => Tell("    " + modify switch
    {
        { BeHurtable: Card card, Property: PropertyType.Health } => $"{card.Cfg.Name} health {modify.Value:+0;-0}, now {card.Health}",
        { BeHurtable: Card card } => $"{card.Cfg.Name} attack {modify.Value:+0;-0}, now {card.Attack}",
        _ => $"{Name(modify.BeHurtable)} loses a point",
    });

    /// <summary>
    /// These positions are used directly as column numbers, so 0 and 2 read "left and right".
    /// </summary>
    public void HandleRendering(RenderCrystalResonance resonance) =>
        Tell($"    the empty crystal passes the blow on to {List(resonance.Positions.Select(p => Columns[p]))}");

    /// <summary>
    /// The name comes from the board, so the card must still stand at its position when the event
    /// is handled. A skill that asks for no targets has an empty parameter list and reads "none".
    /// </summary>
    public void HandleRendering(RenderUseSkill use) =>
        Tell($"{Board[use.Position].Card!.Cfg.Name} uses its skill on {List(use.Parameters.Select(Target))}: {use.Cfg.Describe}");

    public void HandleRendering(RenderTriggerPassiveSkill trigger) =>
        Tell($"    {trigger.Skill.Owner.Cfg.Name}: {trigger.Skill.Cfg.Describe}");

    public void HandleRendering(RenderBuffAttach attach) =>
        Tell($"    {Kind(attach.Buff)} on {List(attach.AttacherPositions.Select(Place))}");

    public void HandleRendering(RenderBuffDetach detach) => Tell($"    {Kind(detach.Buff)} ends");

    public void HandleRendering(RenderBuffTrigger trigger) => Tell($"    {trigger.Buff.Cfg.Describe}");

    public void HandleRendering(RenderGameOver over)
    {
        output.WriteLine();
        // The tie must be caught before Side is called, which would turn the id 0 into "Second".
        output.WriteLine(over.LosterId == 0 ? "A tie." : $"{Side(over.LosterId)} has lost ({over.Reason}).");
    }

    void DrawBoard()
    {
        DrawFighter(duel.Server.Fighters[Duel.Second]);
        // This order puts the two front rows, which are the even ones, next to each other in the
        // middle, with a back row at the top and at the bottom. Second is drawn above and First
        // below, as if they faced each other.
        foreach (int row in (int[])[3, 2, 0, 1])
        {
            var cards = new List<string>();
            foreach (int position in Board.GetRowPositions(row))
                cards.Add(Board[position].Card is { } card ? $"{card.Cfg.Name} {card.Attack}/{card.Health}" : "-");
            output.WriteLine($"    | {string.Join(" | ", cards)} |");
        }
        DrawFighter(duel.Server.Fighters[Duel.First]);
    }

    void DrawFighter(Fighter fighter)
    {
        string crystals = string.Join(" ", fighter.Crystals.Select(c => c.Health));
        output.WriteLine($"    {Side(fighter.PlayerId)}: crystals {crystals}, hand {fighter.Hands.Count}, deck {fighter.Decks.Count}");
    }

    /// <summary>
    /// Any id other than First reads "Second", so callers must pass the id of a real player.
    /// </summary>
    static string Side(long playerId) => playerId == Duel.First ? "First" : "Second";

    static string CardOf(int skinId)
    {
        var card = Tables.Battle.CardOfSkin(skinId);
        return $"{card.Name} ({card.Price})";
    }

    static string Cards(List<int> skins) => string.Join(", ", skins.Select(CardOf));

    /// <summary>
    /// The sequence is walked twice, once by Any and once by the join. That does no harm with the
    /// selections passed here, which only build text.
    /// </summary>
    static string List(IEnumerable<string> names) => names.Any() ? string.Join(" and ", names) : "none";

    static string Name(object target) => target switch
    {
        Card card => card.Cfg.Name,
        Crystal crystal => $"the {Columns[crystal.Position]} crystal of {Side(crystal.Fighter.PlayerId)}",
        _ => "",
    };

    /// <summary>
    /// Takes the text before the first full-width colon, or the whole description if there is none.
    /// An ordinary colon doesn't split it.
    /// </summary>
    static string Kind(Buff buff) => buff.Cfg.Describe.Split('：')[0];

    /// <summary>
    /// Row 0 is the front row; in the middle column on the side of First it reads "middle front of
    /// First".
    /// </summary>
    string Place(int position)
    {
        var place = Board[position];
        string row = place.PositionToRow() == 0 ? "front" : "back";
        return $"{Columns[place.PositionToColumn()]} {row} of {Side(place.Fighter.PlayerId)}";
    }

    /// <summary>
    /// Only the first entry of a parameter is told, so its list must not be empty. Rows are
    /// numbered across both sides, hence the remainder: row 2 gives 0 and is a front row, row 3
    /// gives 1 and is a back row.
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
