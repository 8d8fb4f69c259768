using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

public sealed class CameraRigTests : TestWorld
{
    readonly Camera _camera;
    readonly CameraBrain _brain;
    readonly Transform _target;

    public CameraRigTests()
    {
        _camera = new SceneObject("camera").Add<Camera>();
        _brain = _camera.Object.Add<CameraBrain>();
        _target = new SceneObject("target").Transform;
    }

    VirtualCamera Shot(string name, Vector3 position, Component? stage = null, bool isOrthographic = true)
    {
        var owner = new SceneObject(name) { Transform = { Position = position } };
        if (stage is not null) owner.Add(stage);
        var lens = new LensSettings { Orthographic = isOrthographic };
        return (VirtualCamera)owner.Add(new VirtualCamera { Follow = _target, LookAt = _target, Lens = lens });
    }

    void AssertSeenAt(float x, float y, Transform? target = null)
    {
        var seen = _camera.ToViewport((target ?? _target).Position);
        Assert.True(Vector2.Distance(new(x, y), seen.AsVector2()) < 0.005f && seen.Z > 0, $"seen at {seen}");
    }

    [Theory]
    [InlineData(true, true)]
    [InlineData(true, false)]
    [InlineData(false, false)]
    public void The_target_is_free_in_the_dead_zone_damped_beyond_it_and_held_in_the_soft_zone(bool isBody, bool isOrthographic)
    {
        ScreenFraming stage = isBody ? new FramingBody() : new AimComposer { HorizontalDamping = 1 };
        (stage.ScreenY, stage.DeadZoneWidth, stage.SoftZoneWidth) = (0.3f, 0.2f, 0.6f);
        _target.Position = new(7, 3, 12);
        Shot("follow", default, stage, isOrthographic);
        void MoveTargetTo(float x) => _target.Position = _camera.FromViewport(new(x, 0.3f, _camera.ToViewport(_target.Position).Z));
        Frames();
        AssertSeenAt(0.5f, 0.3f);

        MoveTargetTo(0.58f);
        Frames(30);
        AssertSeenAt(0.58f, 0.3f);
        MoveTargetTo(3);
        Frames();
        AssertSeenAt(0.8f, 0.3f);
        Frames(9);
        AssertSeenAt(0.7f, 0.3f);
        Frames(90);
        AssertSeenAt(0.6f, 0.3f);
        Assert.Equal(0, _camera.Transform.Right.Y, 0.0001f);
        Assert.Equal(0, Allocated.By(() => Frames(5)));
    }

    [Fact]
    public void The_first_target_is_framed_at_once_a_moving_one_is_led_and_a_lost_one_leaves_the_camera_where_it_is()
    {
        var shot = Shot("follow", default, new FramingBody { LookaheadTime = 0.5f, XDamping = 0 });
        shot.Follow = null;
        Frames(5);
        _target.Position = new(40, 40, 0);
        shot.Follow = _target;
        Frames();
        Assert.Equal(new Vector3(40, 40, -10), _camera.Transform.Position);

        for (int i = 0; i < 120; i++)
        {
            _target.Position += new Vector3(2 / 60f, 0, 0);
            Frames();
        }
        var position = _camera.Transform.Position;
        Assert.Equal(_target.Position.X + 1, position.X, 0.01f);
        _target.Position = new(float.NaN);
        Frames(2, 2);
        _target.Object.Destroy();
        Frames(2);
        Assert.Equal(position, _camera.Transform.Position);
    }

    [Fact]
    public void The_highest_priority_goes_live_by_its_blend_and_an_interrupted_blend_does_not_jump()
    {
        var events = new List<string>();
        _brain.CameraCutEvent.Add(() => events.Add("cut"));
        _brain.CameraActivatedEvent.Add(change => events.Add($"{change.Outgoing?.Object.Name}>{change.Incoming.Object.Name}"));
        _brain.CustomBlends =
        [
            new() { To = "talk", Blend = new() { Style = BlendStyle.Linear, Time = 2 } },
            new() { From = "boss", To = "talk", Blend = new() { Style = BlendStyle.Cut } },
        ];
        Shot("walk", default);
        Frames();
        var talk = Shot("talk", new(8, 0, 0));
        talk.Lens.OrthographicSize = 3;
        Frames(60);
        Assert.Equal(4, _camera.Transform.Position.X, 0.01f);
        Assert.Equal(4, _camera.OrthographicSize, 0.01f);

        var boss = Shot("boss", new(0, 50, 0));
        boss.Priority = 20;
        Frames();
        Assert.True(Vector3.Distance(new(4, 0, 0), _camera.Transform.Position) < 0.1f);
        World.Clock.Scale = 0;
        Frames(70);
        Assert.True(_brain.IsBlending);
        _brain.IgnoreTimeScale = true;
        Frames(70);
        Assert.Equal(new Vector3(0, 50, 0), _camera.Transform.Position);

        boss.Object.Destroy();
        Frames();
        Assert.Equal(new Vector3(8, 0, 0), _camera.Transform.Position);
        Assert.Equal(["cut", ">walk", "walk>talk", "talk>boss", "cut", ">talk"], events);
    }

    [Fact]
    public void Every_blend_style_moves_only_forwards_and_arrives()
    {
        Shot("first", default);
        Frames();
        foreach (var style in Enum.GetValues<BlendStyle>())
        {
            _brain.DefaultBlend = new() { Style = style, Time = 0.5f };
            float x = _camera.Transform.Position.X, end = x + 8;
            Shot("next", new(end, 0, 0));
            for (int frame = 0; frame < 32; frame++)
            {
                Frames();
                Assert.InRange(_camera.Transform.Position.X, x, end);
                x = _camera.Transform.Position.X;
            }
            Assert.Equal(end, x);
        }
    }

    [Theory]
    [InlineData(true, true), InlineData(true, false), InlineData(false, true), InlineData(false, false)]
    public void A_rig_recovers_from_zero_sizes_long_frames_and_targets_on_its_axes(bool isBody, bool isOrthographic)
    {
        ScreenFraming stage = isBody ? new FramingBody { CameraDistance = 0 } : new AimComposer();
        (stage.SoftZoneWidth, stage.SoftZoneHeight, stage.LookaheadTime, stage.LookaheadSmoothing) = (0, 0, 0.5f, 0);
        var shot = Shot("follow", default, stage, isOrthographic);
        var lens = shot.Lens;
        shot.Lens = lens with { OrthographicSize = 0, FieldOfView = 0 };
        foreach (var position in (Vector3[])[default, new(0, 9, 0), new(0, -9, 0), new(0, 0, -9), new(float.NaN), new(3, 1, 9)])
        {
            _target.Position = position;
            Frames(2, 2);
        }
        shot.Lens = lens;
        (stage as FramingBody)?.CameraDistance = 10;
        Frames(120);
        AssertSeenAt(0.5f, 0.5f);
    }

    [Fact]
    public void A_blend_with_a_hint_circles_the_target()
    {
        Shot("front", new(0, 0, -6), new AimComposer(), isOrthographic: false);
        Frames();
        Shot("side", new(6, 0, 0), new AimComposer(), isOrthographic: false).Transitions.BlendHint = BlendHint.SphericalPosition;
        Frames(30);
        Assert.Equal(6, _camera.Transform.Position.Length(), 0.01f);
        AssertSeenAt(0.5f, 0.5f);
    }

    [Theory]
    [InlineData(true, GroupAdjustment.ZoomOnly)]
    [InlineData(false, GroupAdjustment.ZoomOnly)]
    [InlineData(false, GroupAdjustment.DollyOnly)]
    [InlineData(false, GroupAdjustment.DollyThenZoom)]
    public void A_group_fills_its_share_of_the_view(bool isOrthographic, GroupAdjustment adjustment)
    {
        var boss = new SceneObject("boss") { Transform = { Position = new(4, 0, 0) } };
        float maxDolly = adjustment == GroupAdjustment.DollyThenZoom ? 1 : 100;
        var shot = Shot("fight", default, new FramingBody { AdjustmentMode = adjustment, MaxDollyIn = maxDolly }, isOrthographic);
        shot.Follow = new SceneObject("group").Add(new TargetGroup { Targets = [_target, boss.Transform], Radius = 0 }).Transform;
        Frames();
        AssertSeenAt(0.1f, 0.5f);
        AssertSeenAt(0.9f, 0.5f, boss.Transform);

        shot.Follow = _target;
        Frames(200);
        Assert.Equal((5, 60), (_camera.OrthographicSize, _camera.FieldOfView));
    }

    [Theory]
    [InlineData(false, StandbyUpdate.Always, 30)]
    [InlineData(false, StandbyUpdate.Never, 30)]
    [InlineData(true, StandbyUpdate.RoundRobin, 0)]
    public void A_camera_goes_live_on_its_target_unless_it_inherits_the_position(bool inherits, StandbyUpdate standby, float x)
    {
        _brain.DefaultBlend.Style = BlendStyle.Cut;
        Shot("still", new(0, 0, -10));
        var follow = Shot("follow", default, new FramingBody { UnlimitedSoftZone = true, XDamping = 3 });
        (follow.Priority, follow.StandbyUpdate, follow.Transitions.InheritPosition) = (0, standby, inherits);
        Frames(2);
        _target.Position = new(30, 0, 0);
        Frames(200);
        follow.Priority = 20;
        Frames();
        Assert.Equal(x, _camera.Transform.Position.X, 1f);
    }

    [Fact]
    public void The_pipeline_switches_the_stages_off_and_a_physical_lens_keeps_its_field_of_view()
    {
        var shot = Shot("stage", new(1, 2, -4), isOrthographic: false);
        var pipeline = shot.ComponentOwner = new SceneObject("pipeline", shot.Object).Add<CameraPipeline>();
        pipeline.Object.Add<AimComposer>();
        pipeline.IsEnabled = false;
        Frames();
        var seen = _camera.ToViewport(_target.Position);
        (shot.Lens.IsPhysicalCamera, _camera.GateFit) = (true, GateFit.Vertical);
        Frames();
        AssertSeenAt(seen.X, seen.Y);
        pipeline.IsEnabled = true;
        Frames();
        AssertSeenAt(0.5f, 0.5f);
    }

    [Fact]
    public void A_cylindrical_blend_follows_its_curve_about_the_overridden_up_axis()
    {
        _brain.WorldUpOverride = new SceneObject("up") { Transform = { LocalAngles = new(0, 0, -90) } }.Transform;
        _brain.DefaultBlend = new() { Style = BlendStyle.Custom, CustomCurve = Curve.Linear((0, 0), (0.1f, 0.5f), (0.9f, 0.5f), (1, 1)) };
        Shot("low", new(0, 0, -6), new AimComposer(), isOrthographic: false);
        Frames();
        Assert.Equal(1, _camera.Transform.Up.X, 0.001f);
        Shot("high", new(4, 6, 0), new AimComposer(), isOrthographic: false).Transitions.BlendHint = BlendHint.CylindricalPosition;
        Frames(12);
        Assert.True(Vector3.Distance(new(2, 4.243f, -4.243f), _camera.Transform.Position) < 0.01f, $"{_camera.Transform.Position}");
    }

    [Fact]
    public void The_update_method_decides_when_the_camera_moves()
    {
        _brain.UpdateMethod = BrainUpdate.ManualUpdate;
        var shot = Shot("still", Vector3.UnitX);
        Frames(3);
        Assert.Equal(Vector3.Zero, _camera.Transform.Position);
        _brain.ManualUpdate();
        (_brain.UpdateMethod, shot.Transform.Position) = (BrainUpdate.FixedUpdate, Vector3.UnitY);
        Frames(1, 0.001);
        Assert.Equal(Vector3.UnitX, _camera.Transform.Position);
        Frames(2);
        Assert.Equal(Vector3.UnitY, _camera.Transform.Position);
    }

    [Theory]
    [InlineData(false, 800)]
    [InlineData(true, 1080)]
    public void A_cropped_pixel_perfect_frame_has_a_whole_zoom_unless_it_is_stretched(bool stretches, float width)
    {
        Shot("still", default);
        _camera.Object.Add(new PixelPerfectCamera { RefResolutionX = 400, CropFrameX = true, CropFrameY = true, StretchFill = stretches });
        Frames();
        Assert.Equal(width, _camera.Rect.Width * Screen.Width, 0.01f);
        Assert.Equal(2.4f, _camera.OrthographicSize, 0.001f);
    }
}
