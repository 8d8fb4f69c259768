using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using NetMsg.Card;

namespace Kelvarin.Desktop.Tests;

/// <summary>The views that templates may use but the battle scene doesn't.</summary>
[Collection("phone")]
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
        var animator = _root.Add<Animator>();
        animator.Controller = new AnimatorController
        {
            Parameters = [new("IsSportMatch", ParameterType.Bool), new("Result", ParameterType.Int),
                new("NormalStar", ParameterType.Trigger), new("KingStar", ParameterType.Trigger)],
            States = [new() { Name = "idle" }, new() { Name = "star" }, new() { Name = "king" }],
            FromAny = [new() { To = "star", Conditions = [new("NormalStar")] }, new() { To = "king", Conditions = [new("KingStar")] }],
        };
        var view = _root.Add<BattleOverAnimController>();
        SceneObject[] stars = [new("star", _root), new("star", _root), new("star", _root)];
        var after = Child<Label>();
        var members = StoredType.Of(view);
        members.Member("_starDots")!.Set(view, stars);
        members.Member("_num1")!.Set(view, Child<Label>());
        members.Member("_num2")!.Set(view, after);

        view.PlayRankDownStar(3);
        _phone.Settle(3);
        Assert.Equal([true, true, false], stars.Select(star => star.IsActive));
        Assert.Equal(("star", (int)BattleResult.Lost), (animator.State, animator.GetInt("Result")));

        view.Rebind();
        view.PlayKingUpStar(7);
        _phone.Settle(3);
        Assert.Equal(("king", (int)BattleResult.Win, "8"), (animator.State, animator.GetInt("Result"), after.Text));
    }

    T Child<T>() where T : Component, new()
    {
        var child = new SceneObject(typeof(T).Name, _root);
        child.Add<RectTransform>();
        return child.Add<T>();
    }
}
