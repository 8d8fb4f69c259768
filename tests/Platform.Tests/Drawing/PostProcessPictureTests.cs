using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;

namespace Kelvarin.Tests;

/// <summary>A white cube of one unit on a dark red ground, through each effect.</summary>
[Collection(WindowTests.Name)]
public class PostProcessPictureTests(WindowFixture fixture)
{
    static readonly Color Ground = new(0.2f, 0, 0), Blue = new(0, 0, 1);

    /// <summary>The camera shows 192 logical units for one of the world, so the cube ends at x = 636.</summary>
    static readonly Vector2 Cube = new(540, 960), BesideCube = new(650, 960), Top = new(540, 1900), Bottom = new(540, 20);

    static readonly Dictionary<string, (PostProcessEffect Effect, Func<Func<Vector2, Color>, bool> Holds)> Cases = new()
    {
        ["bloom"] = (new Bloom { Intensity = 1, Color = Blue }, at => at(BesideCube) is { B: > 0.15f, G: 0 } && Is(at(Top), Ground)),
        ["blur"] = (new Blur { Amount = 1 }, at => at(BesideCube).G > 0.2f && Is(at(Top), Ground)),
        ["vignette"] = (
            new Vignette { Intensity = 0.5f, Smoothness = 0.1f, Center = new(0.5f, 0.75f), Color = Blue },
            at => Is(at(Bottom), Blue) && Is(at(Top), Ground)),
        ["mask"] = (
            new Vignette
            {
                Mode = VignetteMode.Masked,
                Opacity = 1,
                Color = Blue,
                Mask = new("mask", 1, 2, TextureFormat.Coverage) { Pixels = [0, 255] },
            },
            at => Is(at(Top), Blue) && Is(at(Bottom), Ground)),
        ["mixer"] = (
            new ColorGrading { MixerRed = Vector3.Zero, MixerBlue = Vector3.UnitX },
            at => Is(at(Top), new(0, 0, 0.2f)) && Is(at(Cube), new(0, 1, 1))),
        ["curve"] = (new ColorGrading { MasterCurve = Curve.Linear((0, 1), (1, 0)) }, at => Is(at(Top), new(0.8f, 1, 1))),
        ["tone mapper"] = (
            new ColorGrading { GradingMode = GradingMode.HighDefinitionRange, Tonemapper = Tonemapper.Neutral, PostExposure = 2 },
            at => Is(at(Top), new(0.4f, 0, 0)) && at(Cube).G is > 0.9f and < 0.99f),
        ["lookup table"] = (
            new ColorGrading { GradingMode = GradingMode.External, LutContribution = 1, ExternalLut = RedAsGreen() },
            at => Is(at(Top), new(0, 0.2f, 0))),
        ["exposure"] = (new AutoExposure { MaxExposure = 2 }, at => Is(at(Top), new(0.4f, 0, 0))),
    };

    public static TheoryData<string> CaseNames => [.. Cases.Keys];

    static bool Is(Color found, Color expected) =>
        new Vector3(found.R - expected.R, found.G - expected.G, found.B - expected.B).Length() < 0.03f;

    /// <summary>A table of two steps in which red, the odd columns, becomes green.</summary>
    static Texture RedAsGreen() =>
        new("table", 4, 2) { Pixels = [.. Enumerable.Range(0, 8).SelectMany(i => new byte[] { 0, (byte)(i % 2 * 255), 0, 255 })] };

    static Camera Set(PostProcessEffect effect)
    {
        var camera = new SceneObject("camera").Add<Camera>();
        (camera.Orthographic, camera.BackgroundColor, camera.Transform.Position) = (true, Ground, new(0, 0, -10));
        camera.Object.Add<PostProcessLayer>().ForceExpensive = true;
        new SceneObject("volume").Add<PostProcessVolume>().Profile = new() { Settings = [effect] };
        new SceneObject("cube").Add<MeshRenderer>().Mesh = MeshShapes.Cube().ToMesh("cube");
        return camera;
    }

    static Color At(Screenshot picture, Vector2 point) => picture[(int)Screen.ToWindow(point).X, (int)Screen.ToWindow(point).Y];

    [Theory]
    [MemberData(nameof(CaseNames))]
    public void An_effect_changes_the_picture_where_it_should(string name)
    {
        using var world = new World(new ManualTime());
        Set(Cases[name].Effect);
        var picture = fixture.Draw(world.Draw);
        Assert.True(
            Cases[name].Holds(point => At(picture, point)),
            $"cube {At(picture, Cube)}, beside it {At(picture, BesideCube)}, top {At(picture, Top)}, bottom {At(picture, Bottom)}");
    }

    [Theory]
    [InlineData(true, true)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    [InlineData(false, false)]
    public void Depth_effects_show_on_the_floor_at_a_cube_and_nowhere_else(bool reflects, bool orthographic)
    {
        using var world = new World(new ManualTime());
        var camera = Set(reflects ? new ScreenSpaceReflections { Intensity = 1 } : new AmbientOcclusion { Intensity = 2 });
        (camera.Orthographic, camera.OrthographicSize, camera.Transform.Position) = (orthographic, 3, new(0, 3, -5));
        camera.Transform.LookAt(default);
        var floor = new SceneObject("floor").Add<MeshRenderer>();
        (floor.Mesh, floor.Color) = (MeshShapes.Cube().ToMesh("floor"), Blue);
        (floor.Transform.Position, floor.Transform.LocalScale) = (new(0, -1, 0), new(20, 1, 20));

        var picture = fixture.Draw(world.Draw);

        var close = At(picture, camera.ToScreen(new(0, -0.5f, -0.62f)).AsVector2());
        Assert.True(reflects ? close.G > 0.5f : close.B < 0.85f, $"{close} at the cube");
        Assert.Equal(Blue, At(picture, camera.ToScreen(new(1.2f, -0.5f, -2)).AsVector2()));
    }

    [Fact]
    public void The_eye_adapts_to_a_darker_view_over_time()
    {
        var time = new ManualTime();
        using var world = new World(time);
        var camera = Set(new AutoExposure { MaxExposure = 2 });
        camera.BackgroundColor = Color.White;
        fixture.Draw(world.Draw);
        camera.BackgroundColor = Ground;

        float[] reds = [.. Enumerable.Range(0, 40).Select(_ => NextRed())];

        Assert.Equal(reds.Order(), reds);
        Assert.InRange(reds[0], 0.2f, 0.23f);
        Assert.InRange(reds[^1], 0.37f, 0.41f);

        float NextRed()
        {
            time.Advance(0.1);
            world.NextFrame();
            return At(fixture.Draw(world.Draw), Top).R;
        }
    }
}
