using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using NetMsg.Card;

namespace Kelvarin.Desktop.Tests;

/// <summary>The views that templates may use but the battle scene doesn't.</summary>
public sealed class BattleViewTests : IDisposable
{
    readonly Phone _phone = new();
    readonly SceneObject _root;

    public BattleViewTests()
    {
        var table = new BattleTable(_phone, 1, isFirst: true, setup => setup.NoPickState = true);
        table.AwaitTurn();
        _root = new("view", table.Screen.Object, active: false);
    }

    public void Dispose() => _phone.Dispose();

    [Fact]
    public void A_debut_shows_its_card_for_the_given_time()
    {
        var face = CardBattleManager.Current.CardHandsList.Alloc(new SceneObject("holder", _root));
        var debut = _root.Add<DebutRenderer>();
        debut.Display(33, showTime: 0.5f);
        _phone.Frame(0.1);
        Assert.Equal((33, true), (face.SkinId, face.Object.IsActiveInTree));
        _phone.Settle();
        Assert.False(_root.IsActive);
    }

    [Fact]
    public void An_experience_item_counts_up_beside_the_picture_of_its_card()
    {
        var (icon, number) = (Child<Image>(), Child<Label>());
        _root.Add<CardExpItem>().Initialize().Display(skinId: 76, expNum: 25, index: 3);
        _phone.Settle(90);
        Assert.Equal("+25", number.Text);
        Assert.Contains("card_exp_56", icon.Sprite!.Name);
    }

    [Fact]
    public void A_rank_animation_gets_its_stars_and_parameters()
    {
        string[] triggers = ["RankTie", "NormalStar", "KingStar", "SubDan", "Dan"];
        var animator = _root.Add<Animator>();
        animator.Controller = new AnimatorController
        {
            Parameters = [new("IsSportMatch", ParameterType.Bool), new("Result", ParameterType.Int),
                .. triggers.Select(trigger => new AnimatorParameter(trigger, ParameterType.Trigger))],
            States = [new() { Name = "idle" }, .. triggers.Select(trigger => new AnimatorState { Name = trigger })],
            FromAny = [.. triggers.Select(trigger => new AnimatorTransition { To = trigger, Conditions = [new(trigger)] })],
        };
        var view = _root.Add<BattleOverAnimController>();
        SceneObject[] stars = [new("star", _root), new("star", _root), new("star", _root)];
        var (before, after) = (Child<Label>(), Child<Label>());
        var members = StoredType.Of(view);
        members.Member("_starDots")!.Set(view, stars);
        members.Member("_num1")!.Set(view, before);
        members.Member("_num2")!.Set(view, after);

        (Action Play, string State, BattleResult Result)[] cases =
        [
            (view.PlayRankTie, "RankTie", BattleResult.Tie),
            (() => view.PlayRankUpStar(3), "NormalStar", BattleResult.Win),
            (() => view.PlayRankDownStar(3), "NormalStar", BattleResult.Lost),
            (() => view.PlayKingUpStar(7), "KingStar", BattleResult.Win),
            (() => view.PlayKingDownStar(7), "KingStar", BattleResult.Lost),
            (view.PlayRankUpSubDan, "SubDan", BattleResult.Win),
            (view.PlayRankDownSubDan, "SubDan", BattleResult.Lost),
            (view.PlayRankUpDan, "Dan", BattleResult.Win),
            (view.PlayRankDownDan, "Dan", BattleResult.Lost),
        ];
        foreach (var (play, state, result) in cases)
        {
            play();
            _phone.Settle(3);
            Assert.Equal((state, (int)result), (animator.State, animator.GetInt("Result")));
            view.Rebind();
            Assert.False(_root.IsActive);
        }
        Assert.Equal([true, true, false], stars.Select(star => star.IsActive));
        Assert.Equal(("7", "6"), (before.Text, after.Text));
    }

    [Fact]
    public void A_text_is_as_high_as_its_words_without_colour_tags()
    {
        var text = CardBattleManager.Current.Object.GetInChildren<Label>()!;
        var rect = text.Object.Rect!;
        rect.Width = 6 * text.FontSize;
        text.Text = "投降会算作失败投降会算作失败";
        MessagePanel.SetTextRectWidth(text);
        float height = rect.Height;
        text.Text = "<color=#FF5577>投降会算作失败</color>投降会算作失败";
        MessagePanel.SetTextRectWidth(text);
        Assert.Equal((6 * text.FontSize, height), (rect.Width, rect.Height));
        text.Text = "投降";
        MessagePanel.SetTextRectWidth(text);
        Assert.InRange(rect.Height, 1, height / 2);
    }

    [Fact]
    public void Leaving_the_battle_frees_the_back_key()
    {
        CardBattleManager.Current.BattleRenderer.BoardRenderer.FriendOverAnim.Display(BattleResult.Tie);
        Assert.True(FrameStack.BlocBackrack);
        CardBattleManager.Current.OnExit();
        Assert.False(CardBattleManager.Current.IsVisible);
        Assert.False(FrameStack.BlocBackrack);
    }

    T Child<T>() where T : Component, new()
    {
        var child = new SceneObject(typeof(T).Name, _root);
        child.Add<RectTransform>();
        return child.Add<T>();
    }
}
