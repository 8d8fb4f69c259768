/*
 * Checks what particle systems send to the draw queue: where quads lie, which part of a texture
 * they show, and how canvases clip and fade them. A test places a system, sets up its renderer or
 * canvas, emits, lets time pass where the case needs it, then reads vertices or calls. Sizes and
 * places are measured by Drawn, which draws afresh and boxes all vertices, so nothing else may be
 * visible. xUnit builds the class anew for each case, so a test can move the constructor's camera
 * freely.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

public sealed class ParticleDrawingTests : ParticleWorldTest
{
    readonly Camera _camera;

    public ParticleDrawingTests()
    {
        _camera = new SceneObject("camera").Add<Camera>();
        _camera.Transform.Position = new(0, 0, -10);
    }

    /// <summary>The box around all quads of a frame.</summary>
    Bounds Drawn()
    {
        // Aggregate has no seed and throws on an empty sequence, so a test that may draw nothing
        // must check the vertex count first.
        var corners = Draw().Vertices.ToArray().Select(vertex => vertex.Position).ToArray();
        return Bounds.FromMinMax(corners.Aggregate(Vector3.Min), corners.Aggregate(Vector3.Max));
    }

    /// <summary>
    /// The camera looks along positive X, so a quad that faces it spans Y and Z and has no depth in
    /// X. The horizontal one lies flat in X and Z instead. Extents are half sizes, hence the
    /// doubling.
    /// </summary>
    [Theory]
    [InlineData(ParticleRenderMode.Billboard, 0, 1, 1)]
    [InlineData(ParticleRenderMode.VerticalBillboard, 0, 1, 1)]
    [InlineData(ParticleRenderMode.HorizontalBillboard, 1, 0, 1)]
    [InlineData(ParticleRenderMode.Stretch, 0, 1.5f, 1)]
    public void Quads_turn_as_their_mode_says(ParticleRenderMode mode, float x, float y, float z)
    {
        (_camera.Transform.Position, _camera.Transform.LocalAngles) = (new(-10, 0, 0), new(0, 90, 0));
        var system = Place(new() { StartSpeed = 10 });
        system.Get<ParticleSystemRenderer>()!.RenderMode = mode;
        system.Emit(1);
        Near(new(x, y, z), Drawn().Extents * 2);
    }

    [Fact]
    public void A_frame_of_a_trimmed_sheet_keeps_its_place_in_the_cell()
    {
        // Two cells of 10 x 10; the five clear columns at the right were cut off.
        var sprite = new Sprite("sheet", new Texture("sheet", 15, 10), new(0, 0, 15, 10)) { Outset = new(0, 0, -5, 0) };
        var system = Place(new() { TextureSheetAnimation = new() { NumTilesX = 2 } });
        system.Get<ParticleSystemRenderer>()!.Sprite = sprite;
        system.Emit(1);
        // By now the second cell shows. It starts at texel 10 of 15, hence the u of 10/15, and has
        // texels only in its left half, so the quad ends at x = 0.
        Seconds(0.7);

        Near(new(-0.5f, -0.5f, 0), Drawn().Min);
        Near(new(0, 0.5f, 0), Drawn().Max);
        Assert.Equal(10 / 15f, Draw().Vertices[0].Uv.X, 0.001f);
    }

    /// <summary>
    /// The sheet has 4 x 2 = 8 frames and is read at 0.8 of the particle's life. By age that is
    /// 6.4, so frame 6: column 2, row 1. Speed 3.1 in a range of 0 to 8 gives frame 3; 2 frames a
    /// second give 1.6, so frame 1. Two cycles reach 12.8 and wrap to frame 4; a start at frame 2
    /// reaches 8.4 and wraps to 0. A single row has 4 frames: 0.8 * 4 = 3.2.
    /// </summary>
    [Theory]
    [InlineData("by age", 2, 1)]
    [InlineData("by speed", 3, 0)]
    [InlineData("by time", 1, 0)]
    [InlineData("twice in a life", 0, 1)]
    [InlineData("in its second row", 3, 1)]
    [InlineData("from its third frame on", 0, 0)]
    public void A_particle_plays_its_sheet(string how, int column, int row)
    {
        var sheet = new TextureSheetAnimationModule { NumTilesX = 4, NumTilesY = 2 };
        if (how == "by speed") (sheet.TimeMode, sheet.SpeedRange) = (FrameTimeMode.Speed, new(0, 8));
        if (how == "by time") (sheet.TimeMode, sheet.Fps) = (FrameTimeMode.Fps, 2);
        if (how.StartsWith("twice")) sheet.CycleCount = 2;
        if (how.Contains("row")) (sheet.Animation, sheet.RowIndex) = (SheetRows.SingleRow, 1);
        if (how.Contains("third")) sheet.StartFrame = 2;
        var system = Place(new() { StartLifetime = 1, StartSpeed = 3.1f, TextureSheetAnimation = sheet });
        system.Get<ParticleSystemRenderer>()!.Sprite = new Sprite("sheet", new Texture("sheet", 8, 4), new(0, 0, 8, 4));
        system.Emit(1);
        Seconds(0.8);
        var uv = Draw().Vertices.ToArray().Select(vertex => vertex.Uv).Aggregate(Vector2.Min);
        Assert.Equal((column, row), ((int)MathF.Round(uv.X * 4), (int)MathF.Round(uv.Y * 2)));
    }

    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 2)]
    public void A_trail_in_the_world_stays_behind_a_moved_emitter(bool isInWorld, float length)
    {
        var trails = new TrailModule { WorldSpace = isInWorld, Lifetime = 1, SizeAffectsWidth = false, WidthOverTrail = 0.1f };
        var system = Place(new() { StartLifetime = 9, Trails = trails });
        system.Get<ParticleSystemRenderer>()!.RenderMode = ParticleRenderMode.None;
        system.Emit(1);
        Frames();
        for (int i = 0; i < 10; i++)
        {
            system.Transform.Position += new Vector3(0.2f, 0, 0);
            Frames();
        }
        // Ten steps of 0.2 leave a trail of 2 in the world. A local trail moves along and draws
        // nothing, and Drawn would throw then, hence the check.
        Assert.Equal(length, Draw().Vertices.Length == 0 ? 0 : Drawn().Extents.X * 2, 0.1f);
    }

    [Fact]
    public void A_trail_has_its_length_and_outlives_its_particle()
    {
        var system =
            Place(new() { Duration = 0.1f, StartSpeed = 4, StartSize = 0.1f, Emission = Burst(1), Trails = new() { Lifetime = 0.5f } });
        system.Get<ParticleSystemRenderer>()!.RenderMode = ParticleRenderMode.None;
        // The length is speed times trail life: 4 * 0.5 = 2.
        Seconds(0.9);
        Assert.Equal(2, Drawn().Extents.Y * 2, 0.02f);

        // At 1.25 seconds the particle is gone, having ended at height 4 after one second. Only
        // points younger than 0.5 seconds remain, from height 3 up, so the trail is 1 long; by 1.6
        // seconds they have expired too.
        Seconds(0.35);
        Assert.Equal(0, system.ParticleCount);
        Assert.Equal(1, Drawn().Extents.Y * 2, 0.1f);
        Seconds(0.35);
        Assert.False(system.IsAlive());
    }

    [Fact]
    public void On_a_canvas_in_the_world_particles_lie_in_its_plane_and_fall_along_it()
    {
        var sign = new SceneObject("sign");
        sign.Add<Canvas>().RenderMode = CanvasMode.World;
        (sign.Transform.Position, sign.Transform.LocalScale, sign.Transform.LocalAngles) = (default, new(0.01f), new(90, 0, 0));
        var host = new SceneObject("host", sign);
        host.Add<UiParticle>();
        // A tenth of gravity makes a fall of 0.49 in a second. One particle unit is 200 canvas
        // units, scaled by 0.01, so the fall is drawn as about 1. The turn around X makes the
        // canvas's down point along negative Z.
        Place(new() { StartLifetime = 2, GravityModifier = 0.1f, SimulationSpace = SimulationSpace.World }, host).Emit(1);
        Seconds(1);

        Near(new(1, 0, 1), Drawn().Extents);
        Near(host.Transform.Position - Vector3.UnitZ, Drawn().Center);
    }

    [Fact]
    public void Ribbons_join_the_particles_in_turn()
    {
        var system = Place(new() { StartSize = 0.01f, Trails = new() { Mode = ParticleTrailMode.Ribbon, RibbonCount = 2 } });
        system.Get<ParticleSystemRenderer>()!.RenderMode = ParticleRenderMode.None;
        // Even particles go to x = 0, odd ones to x = 1. Two ribbons taking them in turn get three
        // each, so two segments each and 4 quads in all; a ribbon that crossed over would make a
        // quad 1 wide.
        for (int i = 0; i < 6; i++) system.EmitAt(new(i % 2, i / 2, 0), 1);
        Frames();

        var quads = Draw().Vertices.ToArray().Chunk(4).ToArray();
        Assert.Equal(4, quads.Length);
        Assert.All(quads, quad => Assert.Equal(quad[0].Position.X, quad[2].Position.X, 0.02f));
    }

    [Theory]
    [InlineData(SimulationSpace.Local, 900)]
    [InlineData(SimulationSpace.World, 600)]
    public void On_a_canvas_particles_are_scaled_clipped_and_faded_and_cameras_leave_them_out(SimulationSpace space, float x)
    {
        var frame = new SceneObject("frame", Root);
        var area = frame.Add<RectTransform>();
        (area.AnchorMin, area.AnchorMax, area.Pivot, area.SizeDelta) = (default, default, default, new(1000, 300));
        frame.Add<RectMask>();
        frame.Add<CanvasGroup>().Alpha = 0.5f;
        // The emitter lies outside the mask, and its particles still reach into it.
        var host = Add<UiParticle>("host", frame, new(400, 500, 0, 0));
        Place(new() { StartSize = 0.5f, SimulationSpace = space, Emission = Burst(1) }, host.Object, new(1, -1, 0));
        Frames();
        // The burst comes before the move, at 400 + 200 = 600, as one particle unit is 200 canvas
        // units. The move by 300 then takes local particles to 900 and leaves those in world space
        // behind.
        host.RectTransform.AnchoredPosition += new Vector2(300, 0);
        Frames();

        var queue = Draw();
        // Single also proves that the test's camera did not draw the particles a second time.
        Assert.Equal(new Rect(0, 0, 1000, 300), Assert.Single(queue.Calls.ToArray()).Clip);
        Assert.Equal(128u, queue.Vertices[0].Color >> 24);
        Near(new(x, 300, 0), Drawn().Center);
        Near(new(50, 50, 0), Drawn().Extents);
    }

    [Theory]
    [InlineData(ParticleAlignment.View, 1, 1, 0)]
    [InlineData(ParticleAlignment.Facing, 0.894f, 1, 0.447f)]
    [InlineData(ParticleAlignment.Velocity, 0, 1, 1)]
    public void Billboards_follow_their_alignment(ParticleAlignment alignment, float x, float y, float z)
    {
        // The particle is 5 to the side at a depth of 10, about 27 degrees off the view axis,
        // which this wide view takes in. Turned to face the camera, its width splits into 10 /
        // 11.18 = 0.894 in X and 5 / 11.18 = 0.447 in Z.
        _camera.FieldOfView = 120;
        var system = Place(new() { StartSpeed = 1 }, position: new(5, 0, 0));
        (system.Get<ParticleSystemRenderer>()!.Alignment, system.Transform.LocalAngles) = (alignment, new(0, 0, -90));
        system.Emit(1);
        Near(new(x, y, z), Drawn().Extents * 2);
    }

    [Fact]
    public void A_moving_camera_stretches_particles()
    {
        var system = Place(new());
        var renderer = system.Get<ParticleSystemRenderer>()!;
        (renderer.RenderMode, renderer.CameraVelocityScale) = (ParticleRenderMode.Stretch, 0.5f);
        system.Emit(1);
        Frames();
        // The frame before gives a camera position to measure from. At 60 frames a second this
        // step is a speed of 6, and 6 * 0.5 = 3 is added to the size of 1.
        _camera.Transform.Position += new Vector3(0, 0.1f, 0);
        Frames();
        Near(new(1, 4, 0), Drawn().Extents * 2, 0.05f);
    }

    [Theory]
    [InlineData(true, true)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    [InlineData(false, false)]
    public void Masks_cut_only_maskable_particles(bool isShape, bool isMaskable)
    {
        var canvas = new SceneObject("canvas").Add<Canvas>();
        var mask = new SceneObject("mask", canvas.Object).Add<Image>().Object;
        if (isShape) mask.Add<ShapeMask>().ShowMaskGraphic = false;
        else mask.Add<RectMask>();
        var host = new SceneObject("host", mask).Add<UiParticle>();
        host.Maskable = isMaskable;
        var system = Place(new(), host.Object);
        var material = system.Get<ParticleSystemRenderer>()!.Material = new("sparks", "additive");
        // An image drawn after the particles must still be cut, even if they ignored the mask. Its
        // own material lets IsCut tell the two calls apart; Single there fails if either is
        // missing or split.
        var after = new SceneObject("after", mask).Add<Image>().Material = new("after", "additive");
        system.Emit(1);
        Frames();

        var calls = Draw().Calls.ToArray();
        Assert.Equal((isMaskable, true), (IsCut(material), IsCut(after)));

        bool IsCut(Material drawn) => calls.Single(call => call.Material == drawn) is { MaskDepth: > 0 } or { Clip: not null };
    }

    [Fact]
    public void On_a_camera_canvas_particles_have_their_size_on_the_screen()
    {
        var canvas = new SceneObject("canvas").Add<Canvas>();
        (canvas.RenderMode, canvas.WorldCamera) = (CanvasMode.Camera, _camera);
        var system = Place(new(), new SceneObject("host", canvas.Object).Add<UiParticle>().Object);
        Frames();
        system.Emit(1);
        Frames();

        var drawn = Drawn();
        // Vertices are in world space, so they are projected back to pixels; the depth is dropped
        // because only the size of 200 x 200 pixels and its place matter.
        Near(new(440, 860, 0), _camera.ToScreen(drawn.Min) with { Z = 0 }, 1);
        Near(new(640, 1060, 0), _camera.ToScreen(drawn.Max) with { Z = 0 }, 1);
    }
}
