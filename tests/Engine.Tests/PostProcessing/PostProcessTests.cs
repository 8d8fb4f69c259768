using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

public sealed class PostProcessTests : TestWorld
{
    readonly DrawQueue _queue = new();
    readonly PostProcessLayer _layer;

    public PostProcessTests()
    {
        var camera = new SceneObject("camera");
        camera.Add<Camera>();
        _layer = camera.Add<PostProcessLayer>();
    }

    static PostProcessVolume Volume(params PostProcessEffect[] effects) =>
        (PostProcessVolume)new SceneObject("volume").Add(new PostProcessVolume { Profile = new() { Settings = [.. effects] } });

    /// <summary>Returns the number of full-screen passes.</summary>
    int Draw()
    {
        _queue.Reset();
        World.Draw(_queue);
        return _queue.Calls.Length;
    }

    [Fact]
    public void Only_overridden_parameters_blend_by_weight_in_the_order_of_priority()
    {
        var top = Volume(new Vignette { Intensity = 1, Rounded = true }, new ColorGrading { RedCurve = Curve.Linear((0, 1), (1, 1)) });
        (top.Priority, top.Weight) = (1, 0.25f);
        Volume(new Vignette { Intensity = 0.2f, Smoothness = 0.1f }, new Bloom { Intensity = 1, Active = false });
        Volume(new Blur { Amount = 1 }).Object.Layer = 3;
        _layer.VolumeLayer = 1;
        Draw();

        var values = _layer.Values;
        Assert.Equal(0.4f, values.Vignette.Intensity, 0.001f);
        Assert.Equal((0.1f, true, Color.Black), (values.Vignette.Smoothness, values.Vignette.Rounded, values.Vignette.Color));
        Assert.Equal(0.625f, values.Grading.RedCurve.At(0.5f), 0.001f);
        Assert.False(values.Bloom.IsOn || values.Blur.IsOn);
    }

    [Theory]
    [InlineData(1.9f, 1)]
    [InlineData(3, 0.75f)]
    [InlineData(6.1f, 0)]
    public void A_local_volume_fades_out_around_its_box(float x, float weight)
    {
        var volume = Volume();
        (volume.Size, volume.BlendDistance, volume.Transform.LocalScale) = (new Vector3(2), 4, new(2));
        Assert.Equal(weight, volume.WeightAt(new(x, 0, 0)), 0.001f);
    }

    [Fact]
    public void Nothing_is_drawn_for_a_weight_of_zero_or_for_expensive_effects_under_software_drawing()
    {
        Volume(new Bloom { Intensity = 1 }).Weight = 0;
        Volume(new AmbientOcclusion { Intensity = 1 }, new ScreenSpaceReflections { Intensity = 1 });
        Assert.NotEqual(0, Draw());
        _queue.IsSoftware = true;
        Assert.Equal(0, Draw());
    }

    [Fact]
    public void Fading_all_effects_allocates_nothing()
    {
        var volume = Volume(
            new Bloom { Intensity = 1 }, new Blur { Amount = 1 }, new Vignette { Intensity = 1 }, new AutoExposure { MaxExposure = 2 },
            new ColorGrading { Saturation = 1, MasterCurve = Curve.Linear((0, 1), (1, 0)) }, new AmbientOcclusion { Intensity = 1 });
        Assert.Equal(0, Allocated.By(() =>
        {
            volume.Weight *= 0.99f;
            Draw();
        }));
    }
}
