namespace Kelvarin.Data.Tests;

public class CurveTests
{
    static readonly Curve Ramp = new(new(2, 20, 10, 10), new(1, 10, 10, 10));

    [Theory]
    [InlineData(CurveWrap.Clamp, 0, 10)]
    [InlineData(CurveWrap.Clamp, 1.25, 12.5)]
    [InlineData(CurveWrap.Clamp, 2, 20)]
    [InlineData(CurveWrap.Clamp, 9, 20)]
    [InlineData(CurveWrap.Repeat, 2, 20)]
    [InlineData(CurveWrap.Repeat, 2.25, 12.5)]
    [InlineData(CurveWrap.Repeat, 1_000_000.25, 12.5)]
    [InlineData(CurveWrap.Repeat, -3.25, 17.5)]
    [InlineData(CurveWrap.BackAndForth, 2.25, 17.5)]
    [InlineData(CurveWrap.BackAndForth, 3.25, 12.5)]
    [InlineData(CurveWrap.BackAndForth, 0.75, 12.5)]
    [InlineData(CurveWrap.BackAndForth, -0.25, 17.5)]
    public void A_curve_goes_on_as_it_is_told(CurveWrap wrap, double time, double value)
    {
        (Ramp.Before, Ramp.After) = (wrap, wrap);
        Assert.Equal(value, Ramp.At((float)time), 1);
    }

    [Fact]
    public void Steps_corners_and_missing_keys_are_read_as_well()
    {
        Assert.Equal(0, new Curve().At(3));
        Assert.Equal(7, new Curve(new CurveKey(1, 7)) { After = CurveWrap.Repeat }.At(3));
        Assert.Equal(1, new Curve(new(0, 1, 0, float.PositiveInfinity), new(1, 2)).At(0.9f));
        var bent = Curve.Linear((0, 0), (1, 10), (2, 0));
        Assert.Equal((5, 10, 5), (bent.At(0.5f), bent.At(1), bent.At(1.5f)));
        Assert.True(Curve.Smooth((0, 0), (1, 10), (2, 10)).At(1.2f) > 10);
    }

    [Fact]
    public void A_gradient_blends_colour_and_alpha_by_their_own_keys()
    {
        var gradient = new Gradient { Colors = [new(0, Color.Black), new(0.5f, Color.White)], Alphas = [new(0.5f, 1), new(1, 0)] };
        Assert.Equal(new Color(0.5f, 0.5f, 0.5f), gradient.At(0.25f));
        Assert.Equal(new Color(1, 1, 1, 0.5f), gradient.At(0.75f));
        Assert.Equal(Color.White with { A = 0 }, gradient.At(7));
        gradient.IsStepped = true;
        Assert.Equal(Color.Black, gradient.At(0.49f));
        Assert.Equal(Color.White, new Gradient { Colors = [], Alphas = [] }.At(0));
    }
}
