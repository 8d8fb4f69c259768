/*
 * Draws small scenes through a world's camera into the offscreen window and compares single
 * pixels, written as letters, with what should be seen there. The constructor makes a world with a
 * clock set by hand and a camera at z = -10; tests then place objects with Add, Solid and Square.
 * Seen draws and reads places on the plane z = 0, while Count measures areas whose exact pixels
 * don't matter. Drawing doesn't step the world, so tests that depend on time or updates call
 * NextFrame first.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;
using static Kelvarin.Tests.TestPictures;

namespace Kelvarin.Tests;

/// <summary>What a camera shows. It looks along z and sees 10 units from bottom to top; one unit is 48 pixels.</summary>
[Collection(WindowTests.Name)]
public class WorldDrawingTests : IDisposable
{
    readonly WindowFixture _fixture;
    readonly ManualTime _time = new();
    readonly World _world;
    readonly Camera _camera;

    /// <summary>
    /// The world is made before the first Add, which takes no world as an argument. The fixture
    /// outlives each test, so its messages are cleared here; otherwise checks on Told would also
    /// see those of earlier tests.
    /// </summary>
    public WorldDrawingTests(WindowFixture fixture)
    {
        _fixture = fixture;
        _world = new(_time);
        _camera = Add<Camera>(0, 0, -10);
        _camera.Orthographic = true;
        fixture.Told.Clear();
    }

    public void Dispose() => _world.Dispose();

    static T Add<T>(float x = 0, float y = 0, float z = 0, SceneObject? parent = null) where T : Component, new()
    {
        var made = new SceneObject(typeof(T).Name, parent);
        made.Transform.LocalPosition = new(x, y, z);
        return made.Add<T>();
    }

    /// <summary>
    /// Each call makes a material of its own, so a test can set values on one object without
    /// changing the others.
    /// </summary>
    static MeshRenderer Solid(MeshData shape, Color color, float x = 0, float y = 0, float z = 0, float size = 1, string shader = "unlit")
    {
        var made = Add<MeshRenderer>(x, y, z);
        (made.Mesh, made.Color, made.Material, made.Transform.LocalScale) = (shape.ToMesh("shape"), color, new("test", shader), new(size));
        return made;
    }

    /// <summary>
    /// The picture is a single white pixel at one pixel per unit, so the square is exactly size
    /// units wide and shows the pure tint.
    /// </summary>
    static SpriteRenderer Square(Color color, float x = 0, float y = 0, float z = 0, float size = 1)
    {
        var made = Add<SpriteRenderer>(x, y, z);
        (made.Sprite, made.Color, made.Transform.LocalScale) = (Whole(Picture("w")), color, new(size));
        return made;
    }

    /// <summary>
    /// The clock moves first, so that the world's step already sees the new time.
    /// </summary>
    void NextFrame(double seconds = 1 / 60.0)
    {
        _time.Advance(seconds);
        _world.NextFrame();
    }

    /// <summary>
    /// Goes from the world through the camera to the logical screen and then to a window pixel, so
    /// it also holds for a perspective camera, as long as the place is meant on z = 0.
    /// </summary>
    Color ColorAt(Screenshot picture, float x, float y)
    {
        var at = Screen.ToWindow(_camera.ToScreen(new(x, y, 0)).AsVector2());
        return picture[(int)at.X, (int)at.Y];
    }

    /// <summary>Draws a frame and returns the colours at these places of the plane z = 0.</summary>
    string Seen(params (float X, float Y)[] places)
    {
        // One picture serves all places; with no places the frame is still drawn, which is enough
        // for tests that only look for messages.
        var picture = _fixture.Draw(_world.Draw);
        return string.Concat(places.Select(place => Letter(ColorAt(picture, place.X, place.Y))));
    }

    static int Count(Screenshot picture, Func<Color, bool> matches) =>
        Enumerable.Range(0, picture.Width * picture.Height).Count(i => matches(picture[i % picture.Width, i / picture.Width]));

    /// <summary>
    /// A light and fog are present, and a sprite, a mesh and a skinned mesh share one material per
    /// shader. Each shader is drawn first with its features untouched and then with all of them
    /// set; a failure shows up as a message containing "Shader".
    /// </summary>
    [Fact]
    public void Every_shader_compiles_for_quads_meshes_and_skins_with_all_its_features()
    {
        Add<Light>().Type = LightType.Spot;
        _world.Part<Cameras>().Fog = new();
        Renderer[] renderers = [Square(Red), Solid(MeshShapes.Cube(), Red), TwoBoneBar().Renderer];
        foreach (string name in ShaderSource.Names)
        {
            var material = new Material(name, name);
            foreach (var renderer in renderers) renderer.Material = material;
            Seen();
            foreach (string feature in material.Source!.Features) material.Set(feature, 0.37f);
            Seen();
        }
        Assert.DoesNotContain(_fixture.Told, line => line.Contains("Shader"));
    }

    [Fact]
    public void Transparent_things_and_the_sky_keep_their_place_among_solids()
    {
        _camera.Orthographic = false;
        var sky = Add<Skybox>().OwnMaterial();
        sky.Set(Material.Picture, Picture("b"));
        // The table's pivot is nearer than the spark that lies over its far end.
        var table = Solid(MeshShapes.Quad(), Red, size: 6);
        // Turned by 60 degrees, the table leans away at the top: at height 1 it lies at z = 1.73,
        // behind the spark at z = 1, and at height -0.5 at z = -0.87, in front of the second
        // square.
        table.Transform.LocalAngles = new(60, 0, 0);
        Square(Green, 0, 1, 1, size: 0.5f).Material = Material.Additive;
        Square(Green, 0, -0.5f, 1, size: 0.3f);
        Square(Green, 0, 4, 0);

        var picture = _fixture.Draw(_world.Draw);
        // The camera is 10 units from z = 0 and 11 from the spark, so the spark at height 1
        // appears at 10 / 11, about 0.91. Red plus green gives yellow.
        Assert.True(ColorAt(picture, 0, 0.91f) is { R: > 0.9f, G: > 0.9f, B: < 0.1f }, "The spark adds to the table");
        // The table hides the square behind it, the upper square shows against the sky, and the
        // lowest place is sky alone.
        Assert.Equal("rgb", Seen((0, -0.45f), (0, 4), (0, -5)));
    }

    /// <summary>
    /// The quad turned by 180 degrees vanishes unless its material is two-sided. A scale of -1
    /// reverses the winding but not the side that faces the camera, so the mirrored quad must stay
    /// visible. Both ways of drawing have to agree.
    /// </summary>
    [Fact]
    public void Back_faces_are_culled_also_when_mirrored_or_drawn_into_a_texture()
    {
        Solid(MeshShapes.Quad(), Red, -2);
        Solid(MeshShapes.Quad(), Red, -0.7f).Transform.LocalAngles = new(0, 180, 0);
        Solid(MeshShapes.Quad(), Green, 0.7f).Transform.LocalScale = new(-1, 1, 1);
        var both = Solid(MeshShapes.Quad(), Blue, 2);
        both.Transform.LocalAngles = new(0, 180, 0);
        both.Material!.Set(Material.TwoSided, 1);
        foreach (bool isOffScreen in (bool[])[true, false])
        {
            _camera.SmoothEdges = isOffScreen;
            Assert.Equal("r.gb", Seen((-2, 0), (-0.7f, 0), (0.7f, 0), (2, 0)));
        }
    }

    /// <summary>Two squares at x = -1 and 1, each with a bone and a sub-mesh of its own.</summary>
    static (SkinnedMeshRenderer Renderer, Transform Right) TwoBoneBar()
    {
        var quad = MeshShapes.Quad();
        // Vertices 0 to 3 follow bone 0 and 4 to 7 bone 1, by i / 4, each with its full weight on
        // the first index. The second bindpose takes away the right bone's resting place at x = 1,
        // so the bar is undeformed at rest.
        var data = new MeshData
        {
            Vertices = [.. quad.Vertices.Select(v => v - Vector3.UnitX), .. quad.Vertices.Select(v => v + Vector3.UnitX)],
            Triangles = [.. quad.Triangles, .. quad.Triangles.Select(i => i + 4)],
            SubMeshes = [6, 6],
            BoneWeights = [.. Enumerable.Range(0, 8).Select(i => new BoneWeight(i / 4, 0, 0, 0, Vector4.UnitX))],
            Bindposes = [Matrix4x4.Identity, Matrix4x4.CreateTranslation(-1, 0, 0)],
        };
        var renderer = Add<SkinnedMeshRenderer>();
        var right = new SceneObject("right", renderer.Object).Transform;
        right.LocalPosition = Vector3.UnitX;
        // Writing and reading the data first means that bones, weights and sub-meshes must also
        // survive the serializer.
        renderer.Mesh = Serializer.Read<MeshData>(Serializer.Write(data)).ToMesh("bar");
        renderer.Bones = [renderer.Transform, right];
        return (renderer, right);
    }

    [Fact]
    public void Bones_move_their_vertices_and_a_missing_one_is_reported_once()
    {
        var (bar, right) = TwoBoneBar();
        bar.Materials = [new("left", "unlit"), new("right", "unlit")];
        bar.OwnMaterial(0).Set("_Color", Red);
        bar.OwnMaterial(1).Set("_Color", Green);
        right.LocalPosition = new(1, 3, 0);
        Assert.Equal("r.g", Seen((-1, 0), (1, 0), (1, 3)));

        // The object is far out of view; the bone is not.
        bar.Transform.Position = new(50, 0, 0);
        // The bindpose moves the right square from x = 1 to 0 and the bone then carries it to (0,
        // -2), whatever the renderer's own position is.
        right.Position = new(0, -2, 0);
        Assert.Equal("g", Seen((0, -2)));

        bar.Transform.Position = default;
        right.Object.Destroy();
        // Without its bone the right square is back at its resting place beside the renderer.
        Assert.Equal("rg", Seen((-1, 0), (1, 0)));
        // A sub-mesh whose material is null is left out. This is another frame with the missing
        // bone, yet the message may appear only once.
        bar.Materials = [bar.Material, null];
        Assert.Equal("r.", Seen((-1, 0), (1, 0)));
        Assert.Single(_fixture.Told, line => line.Contains("lacks bone 1"));

        // A mesh without vertices draws nothing and must not fail.
        bar.Mesh = new MeshData().ToMesh("empty");
        Assert.Equal(".", Seen((-1, 0)));
    }

    [Fact]
    public void A_toon_model_has_an_outline_and_moods_and_flashes_and_dissolves()
    {
        (_camera.BackgroundColor, _camera.SmoothEdges) = (Color.White, false);
        var ball = MeshShapes.Sphere();
        // All vertices read the picture at u = 0.25, its left half. Mood 1 adds the step of 0.5
        // and reaches 0.75, the right half, so "gb" turns from green to blue.
        ball.UV = [.. ball.UV.Select(_ => new Vector2(0.25f))];
        ball.Surfaces = [.. ball.UV.Select(_ => MeshSurface.Plain with { MoodStep = 0.5f })];
        var material = Solid(ball, Red, size: 4, shader: "toon").Material!;
        static bool IsDark(Color color) => color is { R: < 0.4f, G: < 0.1f, B: < 0.1f };
        Assert.Equal("r", Seen((0, 0)));
        // The outline is counted as dark red pixels; the range allows for differences in how its
        // edge is drawn.
        Assert.InRange(Count(_fixture.Draw(_world.Draw), IsDark), 200, 1200);

        material.Set(Material.Picture, Picture("gb"));
        Assert.Equal("g", Seen((0, 0)));
        material.Set("_Mood", 1);
        Assert.Equal("b", Seen((0, 0)));
        material.Set("_Flash", Green);
        Assert.Equal("g", Seen((0, 0)));

        // Counts what differs from the white background. The value is the share that remains: 1 is
        // whole, 0 is gone, and 0.45 only has to lie between a fifth and four fifths.
        int Covered(float dissolve)
        {
            material.Set("_Dissolve", dissolve);
            return Count(_fixture.Draw(_world.Draw), color => color != Color.White);
        }
        Assert.Equal(1, material.GetFloat("_Dissolve"));
        int whole = Covered(1);
        Assert.InRange(Covered(0.45f), whole / 5, whole * 4 / 5);
        Assert.Equal(0, Covered(0));
    }

    /// <summary>
    /// The picture is two units wide, so x = -0.5 hits its red pixel and 0.5 its empty one, which
    /// the flash must leave empty.
    /// </summary>
    [Fact]
    public void A_sprite_flashes_only_where_it_covers_and_dissolves_completely()
    {
        var sprite = Square(Color.White);
        sprite.Sprite = Whole(Picture("r."));
        sprite.OwnMaterial().Set("_Flash", Blue);
        Assert.Equal("b.", Seen((-0.5f, 0), (0.5f, 0)));
        sprite.OwnMaterial().Set("_Dissolve", 0);
        Assert.Equal(".", Seen((-0.5f, 0)));
    }

    /// <summary>
    /// Draws straight into the queue, without a camera. The second place mirrors the first about
    /// the screen's middle height of 960, so a hole placed upside down would swap their letters.
    /// </summary>
    [Fact]
    public void A_spotlight_covers_all_but_its_holes()
    {
        var material = new Material("dim", "spotlight");
        material.Set("_ClipRect1", new Vector4(100, 200, 300, 400));
        var picture = _fixture.Draw(queue =>
        {
            queue.Begin(View.OfScreen);
            queue.Quad(null, Screen.Area, default, Blue.Rgba, material);
        });
        Assert.Equal(".bb", At(picture, new(740, 1260), new(740, 660), Screen.Area.Center));
    }

    [Fact]
    public void A_sliced_health_bar_fills_by_its_share_in_world_units()
    {
        var bar = Add<SpriteRenderer>();
        var picture = Picture("www");
        bar.Sprite = new Sprite("bar", picture, new Rect(0, 0, 3, 1)) { Border = new(1, 0, 1, 0), Unit = 4 };
        (bar.DrawMode, bar.Size, bar.Material) = (SpriteDrawMode.Sliced, new(4, 1), new("bar", "healthbar"));
        bar.Material.Set("_Color", Green);
        bar.Material.Set("_LowColor", Red);
        bar.Material.Set("_EmptyColor", Blue);
        bar.Material.Set("_Process", 0.75f);
        // The bar reaches from -2 to 2. A share of 0.75 fills 3 of its 4 units and ends at x = 1,
        // between the second and third places.
        Assert.Equal("ggb.", Seen((-1.9f, 0), (0.9f, 0), (1.1f, 0), (2.1f, 0)));
        bar.Material.Set("_Process", 0.1f);
        // A share of 0.1 ends at x = -1.6 and is low enough for the low colour.
        Assert.Equal("rb", Seen((-1.7f, 0), (-1.5f, 0)));
    }

    [Fact]
    public void Sprite_masks_add_up_and_cut_inside_or_outside_within_their_range()
    {
        SpriteMask Mask(float x)
        {
            var mask = Add<SpriteMask>(x);
            // Only the upper pixel covers, so each mask is open from y = 0 to 1 and not below,
            // although its sprite reaches down to -1.
            mask.Sprite = Whole(Picture("w", "."));
            return mask;
        }
        var (_, second) = (Mask(-1), Mask(1));
        Square(Red, size: 5).MaskInteraction = MaskInteraction.VisibleInsideMask;
        Square(Blue, size: 5).MaskInteraction = MaskInteraction.VisibleOutsideMask;
        Square(Green, 0, 2).SortingOrder = 1;
        // Inside either mask red shows; below the second mask's covered half and between the two
        // masks blue does. The green square ignores masks.
        Assert.Equal("rrbbg", Seen((-1, 0.5f), (1, 0.5f), (1, -0.5f), (0, 0.5f), (0, 2)));
        (second.IsCustomRangeActive, second.BackSortingOrder, second.FrontSortingOrder) = (true, 0, 5);
        // The big squares have sorting order 0, which a back limit of 0 doesn't include, so the
        // second mask no longer applies to them.
        Assert.Equal("rb", Seen((-1, 0.5f), (1, 0.5f)));
    }

    /// <summary>
    /// The light points along (1, -1, 1). From the cube at (-1, 1, -2) it reaches the wall two
    /// units deeper, at (1, -1, 0), which is where the shadow must fall.
    /// </summary>
    [Fact]
    public void A_projector_casts_the_shadow_where_its_light_points()
    {
        Solid(MeshShapes.Quad(), Color.White, size: 10);
        var caster = Solid(MeshShapes.Cube(), Red, -1, 1, -2);
        caster.Object.SetParent(new SceneObject("Plane"));
        caster.Object.Layer = Layers.Named("ShadowCaster");
        var shadows = Add<ShadowProjector>();
        shadows.Transform.LookAt(new(1, -1, 1));
        shadows.Object.Add<Projector>().OwnMaterial().Set("_Color", Blue);
        NextFrame();
        Assert.Equal("rbww", Seen((-1, 1), (1, -1), (1, 1.5f), (-1.5f, -1)));

        caster.ShadowCastingMode = ShadowCastingMode.ShadowsOnly;
        // The cube itself disappears while its shadow stays; with the mode Off it is the other way
        // round.
        Assert.Equal("wb", Seen((-1, 1), (1, -1)));
        caster.ShadowCastingMode = ShadowCastingMode.Off;
        Assert.Equal("rw", Seen((-1, 1), (1, -1)));
    }

    [Fact]
    public void Ambient_light_and_light_maps_need_no_lamp_and_end_with_their_scene()
    {
        var wall = Solid(MeshShapes.Quad(), Color.White, size: 10, shader: "lit");
        var cameras = _world.Part<Cameras>();
        cameras.UseLightOf(new() { AmbientData = new() { Color = Red } }, []);
        Assert.Equal("r", Seen((0, 0)));
        wall.LightmapIndex = 0;
        cameras.UseLightOf(new(), [Picture("g")]);
        Assert.Equal("g", Seen((0, 0)));
        // The wall keeps light map index 0 although no maps are left, and has to fall back to its
        // plain white.
        cameras.UseLightOf(null, []);
        Assert.Equal("w", Seen((0, 0)));
    }

    [Fact]
    public void A_spot_lights_its_cone_on_its_layers()
    {
        // With black ambient light, anything bright on the wall comes from the spot.
        _world.Part<Cameras>().Ambient = new() { Color = Black };
        var wall = Solid(MeshShapes.Quad(), Color.White, size: 10, shader: "lit");
        var spot = Add<Light>(0, 0, -4);
        (spot.Type, spot.Color, spot.Range) = (LightType.Spot, Green, 1000);
        // Seen from 4 units away, x = 0.5 is about 7 degrees off the axis and 1.3 about 18; the
        // edge of the default cone lies between them.
        Assert.Equal("g.", Seen((0.5f, 0), (1.3f, 0)));
        spot.CullingMask = ~(1 << wall.Object.Layer);
        Assert.Equal(".", Seen((0.5f, 0)));
    }

    /// <summary>
    /// Five steps of 0.2 seconds lay points at x = -2 to 2, with emitting off at 0, which leaves
    /// the gap there. The width of 1 reaches 0.5 to each side, so y = 0.4 is covered and 0.6 is
    /// not.
    /// </summary>
    [Fact]
    public void A_trail_follows_its_object_leaves_gaps_and_fades()
    {
        var trail = Add<TrailRenderer>(-2);
        (trail.Time, trail.EndWidth, trail.StartColor, trail.EndColor, trail.Autodestruct) = (1, 1, Red, Red, true);
        foreach (int x in (int[])[-2, -1, 0, 1, 2])
        {
            (trail.Transform.Position, trail.Emitting) = (new(x, 0, 0), x != 0);
            NextFrame(0.2);
        }
        Assert.Equal("r.r.", Seen((-1.5f, 0.4f), (0, 0), (1.5f, 0), (1.5f, 0.6f)));
        NextFrame(0.3);
        // After 1.3 seconds, points laid before 0.3 are older than the trail's time of 1. That
        // moment lies halfway between the first two points, so the tail is cut at x = -1.5.
        Assert.Equal(".r", Seen((-1.7f, 0), (-1.3f, 0)));
        // The last move is 1.5 seconds past by the end, so the whole trail has expired and its
        // object goes with it.
        for (int i = 0; i < 4; i++) NextFrame(0.3);
        Assert.True(trail.IsDestroyed);
    }

    internal sealed class DepthEffect : CameraEffect
    {
        readonly Material _material = new("near", "test near");

        protected override bool NeedsDepth => true;

        protected override void Apply(DrawQueue queue, RenderTexture source, in View destination)
        {
            // The depth is handed over at each call, before the blit that reads it. It comes from
            // the camera on the same object, so the effect can't stand alone.
            _material.Set("_Depth", Get<Camera>()!.SceneDepth);
            queue.Blit(source, destination, _material);
        }
    }

    [Fact]
    public void Edges_are_smoothed_and_effects_read_the_depth()
    {
        // The shader is registered before the effect is added, because the effect's material
        // refers to it by name. Near things keep their colour and everything far turns blue.
        ShaderSource.Register("test near", """
            uniform sampler2D _Depth;
            vec4 paint() { return texture(_Depth, uv).r < 0.5 ? picture(uv) : vec4(0.0, 0.0, 1.0, 1.0); }
            """);
        Screenshot Draw() => _fixture.Draw(_world.Draw);
        static bool IsBetween(Color color) => color.G is > 0.1f and < 0.9f;
        // The tilt makes the edges cut through pixels. They are about 4 * 3 * 48 = 576 pixels
        // long, which gives the scale for the count of blended ones.
        Solid(MeshShapes.Quad(), Green, 0, 2, size: 3).Transform.LocalAngles = new(0, 0, 20);
        _camera.SmoothEdges = false;
        Assert.Equal(0, Count(Draw(), IsBetween));
        _camera.SmoothEdges = true;
        Assert.InRange(Count(Draw(), IsBetween), 200, 1500);

        _camera.Object.Add<DepthEffect>();
        var picture = Draw();
        Assert.Equal((Green, Blue), (ColorAt(picture, 0, 2), ColorAt(picture, 0, -2)));
    }

    [Fact]
    public void A_smoothed_camera_that_keeps_the_background_covers_and_adds_to_it()
    {
        // The camera behind sees no layer and supplies only its blue background; the main one
        // clears just the depth and keeps that colour.
        var behind = Add<Camera>();
        (behind.Depth, behind.CullingMask, behind.BackgroundColor, _camera.Clear) = (-1, 0, Blue, CameraClear.Depth);
        Solid(MeshShapes.Quad(), Red, -1);
        // Yellow added to the blue background gives white; over a black one it would stay yellow.
        Square(new(1, 1, 0), 1).Material = Material.Additive;
        Assert.Equal("rbw", Seen((-1, 0), (0, 0), (1, 0)));
    }

    [Fact]
    public void A_render_texture_starts_clear_and_shows_pixels_that_a_video_writes()
    {
        using var screen = new RenderTexture("video", 1, 2) { Filter = TextureFilter.Sharp };
        Square(Color.White, size: 2).Sprite = Whole(screen);
        Assert.Equal("..", Seen((0, 1), (0, -1)));
        // The pixels are written first and only then announced by Changed. The first row appears
        // at the top of the sprite.
        Picture("r", "g").Pixels.CopyTo(screen.Pixels, 0);
        screen.Changed(0, 2);
        Assert.Equal("rg", Seen((0, 1), (0, -1)));
    }

    internal sealed class Outlined : Component, IDrawsGizmos
    {
        public void DrawGizmos(Gizmos gizmos)
        {
            (gizmos.Color, gizmos.Matrix) = (Red, Transform.ToWorld);
            for (float x = -0.05f; x < 0.05f; x += 0.01f) gizmos.Line(new Vector3(x, 0, 0), new Vector3(x, 2, 0));
        }
    }

    [Fact]
    public void Gizmos_lie_over_everything_while_they_are_shown()
    {
        Add<Outlined>(1);
        Solid(MeshShapes.Cube(), Green, size: 5);
        Assert.Equal("g", Seen((1, 1)));
        _world.Part<Gizmos>().IsShown = true;
        // The lines at z = 0 lie inside the cube, whose front is nearer to the camera, and still
        // show. They run from y = 0 to 2, so (1, -1) stays green.
        Assert.Equal("rg", Seen((1, 1), (1, -1)));
    }
}
