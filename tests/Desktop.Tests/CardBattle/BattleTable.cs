using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Desktop.Tests;

/// <summary>One battle against the computer in the real scene, whose viewer is played by operations instead of the mouse.</summary>
sealed class BattleTable
{
    const double FrameTime = 0.05;

    readonly Phone _phone;
    readonly BattleRandom _random;
    readonly int[] _dealt;

    /// <summary>Loads the scene and returns when the battle has started.</summary>
    /// <param name="prepare">Changes the set-up; the viewer is its first fighter.</param>
    public BattleTable(Phone phone, int seed, bool isFirst, Action<BattleInitData> prepare)
    {
        (_phone, _random) = (phone, new(seed));
        var row = Tables.Battle.Computers.Table[0].Copy();
        row.RandomOffensive = false;
        row.Offensive = isFirst ? 0 : row.Fighters[1].PlayerId;
        var player = new LocalPlayer(Player.Current.PlayerId, "小灯", 1, Duel.RandomDeck(_random));
        var setup = ComputerBattle.Prepare(row, player, seed, shuffle: false, _random);
        setup.Fighters[1].Decks = Duel.RandomDeck(_random);
        prepare(setup);
        _dealt = [.. setup.Fighters.SelectMany(fighter => fighter.Hands.Concat(fighter.Decks))];
        Seat = new SeededSeat(setup, seed);
        CardBattleLoading.Display(Seat);
        phone.Until(() => Agent.Renderer is not null);
        Until(() => Screen.RenderAction is not null);
    }

    public BattleSeat Seat { get; }
    public Agent Agent => Seat.Agent;
    public BattleRenderer Screen => (BattleRenderer)Agent.Renderer!;

    /// <summary>The skins that the viewer has played.</summary>
    public HashSet<int> Played { get; } = [];

    public bool IsViewersTurn => Agent.Server.TurnFighter == Agent.GetViewTarget() && Agent.Server.Round > 0 && !Agent.Server.IsOver;

    public void Frame() => _phone.Frame(FrameTime);

    public void Until(Func<bool> isDone, double seconds = 120)
    {
        for (; !isDone(); seconds -= FrameTime)
        {
            Assert.True(seconds > 0, $"the battle hangs at {Screen.RenderAction?.GetType().Name}");
            Frame();
        }
    }

    /// <summary>Until the screen has caught up with the viewer's turn, or shows the end.</summary>
    public void AwaitTurn() => Until(() => Screen.IsOver || Screen.IsIdle && IsViewersTurn && !IsCounting);

    bool IsCounting => Screen.ViewTarget.ActionPoint.IsModifying || Screen.Enemy.ActionPoint.IsModifying;

    /// <summary>Plays random legal moves to the end, and compares the screen with the rules whenever it has caught up.</summary>
    public void PlayToEnd()
    {
        for (AwaitTurn(); !Screen.IsOver; AwaitTurn())
        {
            AssertViewsEqualRules();
            // Several moves at once let the rules run far ahead of the screen.
            for (int moves = _random.Range(1, 5); moves > 0 && IsViewersTurn; moves--) Agent.Handle(NextMove());
        }
    }

    Operation NextMove()
    {
        var (viewer, board) = (Agent.GetViewTarget(), Agent.Server.Board);
        List<Operation> moves = [];
        foreach (var field in board.Where(field => field.Fighter == viewer))
        {
            if (field.Card?.Skill is ActiveSkill { CanUse: true } skill && RandomTargets.Draw(skill, _random) is { } targets)
                moves.Add(new UseSkill(viewer.PlayerId, field.Position, targets));
        }
        if (moves.Count == 0 || _random.Range(0, 3) == 0)
        {
            moves.AddRange(
                from skinId in viewer.Hands
                where Tables.Battle.CardOfSkin(skinId).Price <= viewer.Stamina
                from field in board
                where field.Fighter == viewer && field.IsCanPutOnCard(skinId)
                select new PlayCard { PlayerId = viewer.PlayerId, SkinId = skinId, Position = field.Position });
        }
        if (moves.Count == 0) return new EndTurn(viewer.PlayerId);
        var move = moves[_random.Range(0, moves.Count)];
        if (move is PlayCard play) Played.Add(play.SkinId);
        return move;
    }

    public void AssertViewsEqualRules()
    {
        Assert.Equal(Agent.Server.Board.Select(Describe), Screen.BoardRenderer.Select(Describe));
        Assert.Equal(Screen.BoardRenderer.Count(field => field.Card is not null), CardBattleManager.Current.CardBoadList.Used.Count);
        foreach (var field in Screen.BoardRenderer) AssertMarks(field, Agent.Server.Board[field.Position]);

        var viewer = Agent.GetViewTarget();
        Assert.Equal(viewer.Hands.Order(), Screen.ViewTarget.Hands.Select(card => card.SkinId).Order());
        Assert.Equal(viewer.Decks.Count, Screen.ViewTarget.DeckNumber);
        Assert.Equal(viewer.Enemy.Hands.Count, Screen.Enemy.HandsCount);
        foreach (var (id, fighter) in Agent.Server.Fighters)
        {
            var view = Screen.Fighters[id];
            Assert.Equal((fighter.Stamina, fighter.StaminaUnLocked), (view.ActionPoint.Value, view.ActionPoint.UnLocked));
            // Only cards that a set-up has placed, which nobody paid for, can cost more upkeep than is unlocked.
            if (Agent.InitData.Fields.Count == 0) Assert.InRange(fighter.Stamina, 0, fighter.StaminaUnLocked);
            Assert.All(fighter.Crystals, crystal => Assert.Equal(crystal.Health, view.Crystal[crystal.Position].Health));
        }
    }

    static string Describe(Field field) => $"{field.Position} open:{field.CanPlayCard} " + (field.Card is { } card
        ? $"{card.SkinId} {card.Attack}/{card.Health} armed:{card.CanAttack} silent:{card.Skill.IsSilent} "
            + $"{card is { IsGuard: true, CanReplace: true }}"
        : "");

    static string Describe(FieldRenderer field)
    {
        var buffs = CardBattleManager.Agent.Host.Tables.Buffs;
        return $"{field.Position} open:{field.Operator.CanPlayCard} " + (field.Card is { Object.IsActiveInTree: true } card
            ? $"{card.SkinId} {card.AttackValue}/{card.HealthValue} armed:{!card.Buffs.Contains(buffs.Disarm)} "
                + $"silent:{card.Buffs.Contains(buffs.Silent)} {card.CanReplace}"
            : "");
    }

    /// <summary>Cards 33, 67 and 68 leave marks in the rules that have no effect on screen.</summary>
    void AssertMarks(FieldRenderer view, Field field)
    {
        Assert.Equal(field.CanPlayCard ? 0 : 1, Math.Min(1, view.EffectRenderer.Lasting.Count));
        if (view.Card is not { } card) return;
        Assert.Equal(card.Buffs.Distinct().Select(buff => buff.StateEffect.PrefabName).Order(),
            card.EffectRenderer.Lasting.Select(effect => effect.Object.Name).Order());
        // A pooled view may have been put away in the middle of any clip.
        if (card.Fieldcardani.State == "rest" && card.Object.Find("body") is { } body)
        {
            Assert.Equal((1, 0, 1), (body.Transform.LocalScale.X, body.Transform.LocalAngles.Z, body.Get<Engine.CanvasGroup>()!.Alpha));
            Assert.False(card.Object.Find("_hurtNum")!.IsActive || body.Find("flash")!.IsActive);
        }
        bool hasHiddenMarks = _dealt.Any(skinId => skinId is 33 or 67 or 68);
        if (card.Buffs.Count > 0 || !hasHiddenMarks) Assert.Equal(field.Card!.HasMark, card.Buffs.Count > 0);
        if (card.CanUseSkill) Assert.True(field.Card!.Skill is ActiveSkill { CanUse: true }, $"{field.Card} glows without a skill to use");
        // A card that arrives while the player aims at its position glows afterwards.
        if (view.State != FieldRenderer.StateType.Chose) Assert.Equal(card.CanUseSkill, view.State == FieldRenderer.StateType.Skill);
    }

    sealed class SeededSeat(BattleInitData setup, int seed)
        : ComputerSeat(host => new AIAgent(Player.Current.PlayerId, setup, host) { Choices = new(seed) });
}
