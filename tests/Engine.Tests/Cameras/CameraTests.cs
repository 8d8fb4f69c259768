using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Tests;

public sealed class CameraTests : IDisposable
{
    readonly World _world = new(new ManualTime());
    readonly DrawQueue _queue = new();

    public void Dispose() => _world.Dispose();

    static T Place<T>(string name, Vector3 position, int layer = 0) where T : Component, new()
    {
        var thing = new SceneObject(name) { Layer = layer };
        thing.Transform.LocalPosition = position;
        return thing.Add<T>();
    }

    static void Near(Vector3 expected, Vector3 found) =>
        Assert.True(Vector3.Distance(expected, found) < 0.001f, $"{found} instead of {expected}");

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Points_go_to_the_screen_and_back(bool orthographic)
    {
        var camera = Place<Camera>("camera", new(1, 2, -10));
        (camera.Orthographic, camera.OrthographicSize) = (orthographic, 10);
        Near(new(540, 960, 10), camera.ToScreen(new(1, 2, 0)));
        if (orthographic) Near(new(540 + 96, 960 - 96, 15), camera.ToScreen(new(2, 1, 5)));

        camera.Transform.LocalAngles = new(20, 130, 10);
        camera.Rect = new Rect(0.5f, 0, 0.5f, 0.25f);
        var point = camera.FromScreen(new(700, 300, 7));
        Near(new(700, 300, 7), camera.ToScreen(point));
        var (origin, way) = camera.RayAt(new(700, 300));
        Near(point, origin + way * Vector3.Dot(point - origin, way));
        Assert.True(camera.ToViewport(camera.Transform.Position - camera.Transform.Forward).Z < 0);
    }

    [Fact]
    public void Cameras_draw_what_they_see_in_order()
    {
        var texture = new Texture("test", 8, 8);
        SpriteRenderer Sprite(string name, Vector3 place, int layer = 0)
        {
            var renderer = Place<SpriteRenderer>(name, place, layer);
            renderer.Sprite = new Sprite(name, texture, new Rect(0, 0, 8, 8)) { PixelsPerUnit = 8 };
            renderer.Color = Color.FromRgba((uint)name[0] | 0xff000000);
            return renderer;
        }
        string Drawn()
        {
            _queue.Reset();
            _world.Draw(_queue);
            return string.Concat(_queue.Vertices.ToArray().Where((_, i) => i % 4 == 0).Select(v => (char)(v.Color & 255)));
        }

        var camera = Place<Camera>("camera", new(0, 0, -10));
        camera.Orthographic = true;
        Sprite("near", new(0, 0, 1));
        Sprite("far", new(0, 0, 5));
        Sprite("equal", new(0, 1, 1));
        Sprite("behind", new(0, 0, -20));
        Sprite("outside", new(100, 0, 0));
        var low = Sprite("low", new(0, 0, 0));
        low.SortingOrder = -1;
        Sprite("top", new(0, 0, 9)).SortingLayer = "Effect";
        var hidden = Sprite("hidden", default, Layers.Named("Trap"));
        Assert.Equal("lfneht", Drawn());
        Assert.True(low.IsVisible && hidden.IsVisible);

        camera.CullingMask = ~Layers.Mask("Trap");
        Assert.Equal("lfnet", Drawn());
        Assert.False(hidden.IsVisible);
        low.Sprite!.Dispose();
        camera.SortAxis = Vector3.UnitY;
        Assert.Equal("enft", Drawn());

        // A second camera with a lower depth draws first, into its own target.
        var other = Place<Camera>("other", new(100, 0, -10));
        (other.Depth, other.Orthographic, other.TargetTexture) = (-1, true, new RenderTexture("map", 64, 64));
        Assert.Equal("oenft", Drawn());
        Assert.Equal(camera, _world.Part<Kelvarin.Engine.Cameras>().Main);
        other.TargetTexture.Dispose();
        Assert.Equal("enft", Drawn());
    }

    [Fact]
    public void Sorting_groups_keep_their_members_together_and_a_steady_frame_allocates_nothing()
    {
        Place<Camera>("camera", new(0, 0, -10));
        var sprite = new Sprite("test", new Texture("test", 8, 8), new Rect(0, 0, 8, 8));
        SceneObject Add(char name, int order, SceneObject? parent = null, int? groupOrder = null)
        {
            var renderer = new SceneObject($"{name}", parent).Add<SpriteRenderer>();
            (renderer.Sprite, renderer.SortingOrder, renderer.Color) = (sprite, order, Color.FromRgba(name | 0xff000000));
            if (groupOrder is { } outer) renderer.Object.Add<SortingGroup>().SortingOrder = outer;
            return renderer.Object;
        }
        void Draw()
        {
            _queue.Reset();
            _world.Draw(_queue);
        }
        string Drawn()
        {
            Draw();
            return string.Concat(_queue.Vertices.ToArray().Where((_, i) => i % 4 == 0).Select(v => (char)(v.Color & 255)));
        }

        var actor = Add('b', 5, groupOrder: 1);
        Add('d', 9, Add('c', -9, actor, groupOrder: 7));
        Add('e', 8, actor);
        Add('a', 0);
        var last = Add('f', 2);
        Assert.Equal("abcdef", Drawn());
        actor.Get<SortingGroup>()!.IsEnabled = false;
        Assert.Equal("afbcde", Drawn());

        last.Get<Renderer>()!.MaskInteraction = actor.Get<Renderer>()!.MaskInteraction = MaskInteraction.VisibleInsideMask;
        last.Add<SpriteMask>().Sprite = sprite;
        Place<Light>("lamp", default).Type = LightType.Lamp;
        Place<MeshRenderer>("cube", default).Mesh = MeshShapes.Cube().ToMesh("cube");
        Place<Projector>("projector", new(0, 0, -5)).OwnMaterial().Set("_ShadowTex", sprite.Texture);
        for (int i = 0; i < 3; i++) Draw();
        long before = GC.GetAllocatedBytesForCurrentThread();
        Draw();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void The_most_important_lamps_light_a_view_before_the_nearest()
    {
        Place<Camera>("camera", default);
        for (int i = 1; i <= 6; i++)
        {
            var lamp = Place<Light>("lamp", new(0, 0, i));
            (lamp.Type, lamp.Range) = (LightType.Lamp, i);
            if (i == 1) lamp.RenderMode = LightRenderMode.NotImportant;
            if (i == 6) lamp.RenderMode = LightRenderMode.Important;
        }
        var sun = Place<Light>("sun", default);
        (sun.Shadows, sun.ShadowStrength) = (LightShadows.Hard, 0.4f);
        _world.Draw(_queue);
        var lighting = Assert.Single(_queue.Views, view => view.Lighting is not null).Lighting!;
        Assert.Equal([6f, 2, 3, 4], lighting.Lamps.Select(lamp => lamp.Place.W));
        Assert.Equal((false, 0.4f), (lighting.HasSoftShadows, lighting.ShadowStrength));
    }

    [Fact]
    public void A_physical_camera_with_a_shifted_lens_maps_points_both_ways()
    {
        var camera = Place<Camera>("camera", default);
        (camera.UsePhysicalProperties, camera.FocalLength, camera.LensShift) = (true, 36, new(0, 0.25f));
        // The sensor is as wide as the focal length, so the view is as wide as it is far.
        Near(new(1, 0.25f, 10), camera.ToViewport(new(5, 0, 10)));
        Near(new(5, 0, 10), camera.FromViewport(new(1, 0.25f, 10)));
    }

    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(-1, -1, -1)]
    public void A_light_camera_sees_exactly_its_box(float x, float y, float z)
    {
        var camera = Place<Camera>("light", default);
        camera.Transform.LookAt(new(x, y, z));
        var box = new Bounds(new(3, 2, 1), new(4, 2, 3));
        ShadowUtils.SetLightCamera(box, camera);
        var corners = Enumerable.Range(0, 8)
            .Select(i => camera.ToViewport(box.Center + box.Extents * new Vector3((i & 1) * 2 - 1, (i & 2) - 1, (i & 4) / 2 - 1)));
        Near(Vector3.Zero, corners.Aggregate(Vector3.Min));
        Near(new(1, 1, camera.FarClipPlane), corners.Aggregate(Vector3.Max));
    }

    [Theory]
    [InlineData(GateFit.Horizontal, 36, 64)]
    [InlineData(GateFit.Vertical, 13.5f, 24)]
    [InlineData(GateFit.Fill, 13.5f, 24)]
    [InlineData(GateFit.Overscan, 36, 64)]
    [InlineData(GateFit.None, 36, 24)]
    public void The_gate_fit_decides_how_much_of_the_sensor_is_seen(GateFit fit, float width, float height)
    {
        var camera = Place<Camera>("camera", default);
        (camera.UsePhysicalProperties, camera.GateFit) = (true, fit);
        Near(new(width / 2, height / 2, camera.FocalLength), camera.FromViewport(new(1, 1, camera.FocalLength)));
    }

    [Fact]
    public void Distance_and_priority_change_which_sprite_is_drawn_first()
    {
        var camera = Place<Camera>("camera", default);
        var (ahead, aside) = (Place<SpriteRenderer>("ahead", new(0, 0, 10)), Place<SpriteRenderer>("aside", new(0, 5, 9.5f)));
        ahead.Sprite = aside.Sprite = new Sprite("dot", new Texture("dot", 8, 8), new Rect(0, 0, 8, 8));
        Assert.Equal(10, FirstDepth());
        camera.SortByDistance = true;
        Assert.Equal(9.5f, FirstDepth());
        aside.Priority = 1;
        Assert.Equal(10, FirstDepth());

        float FirstDepth()
        {
            _queue.Reset();
            _world.Draw(_queue);
            return _queue.Vertices[0].Position.Z;
        }
    }

    [Theory]
    [InlineData(SpriteSortPoint.Pivot, 2)]
    [InlineData(SpriteSortPoint.Center, 0)]
    public void A_tall_sprite_is_sorted_by_its_foot_or_its_middle(SpriteSortPoint point, float firstDrawn)
    {
        Place<Camera>("camera", default).SortAxis = Vector3.UnitY;
        var (tall, low) = (Place<SpriteRenderer>("tall", new(0, 0, 10)), Place<SpriteRenderer>("low", new(0, 2, 10)));
        tall.Sprite = low.Sprite = new Sprite("post", new Texture("post", 2, 6), new Rect(0, 0, 2, 6)) { Pivot = new(0.5f, 0) };
        tall.SpriteSortPoint = point;
        _world.Draw(_queue);
        Assert.Equal(firstDrawn, _queue.Vertices[0].Position.Y);
    }

    [Fact]
    public void A_renderer_shows_its_part_of_the_light_map_that_its_index_names()
    {
        Place<Camera>("camera", default);
        var renderer = Place<SpriteRenderer>("lamp", new(0, 0, 10));
        renderer.Sprite = new Sprite("lamp", new Texture("lamp", 8, 8), new Rect(0, 0, 8, 8));
        (renderer.LightmapIndex, renderer.LightmapScaleOffset) = (1, new(0.5f, 0.25f, 0.1f, 0.2f));
        Texture[] maps = [new("first", 1, 1), new("second", 1, 1)];
        _world.Part<Cameras>().UseLightOf(null, maps);
        _world.Draw(_queue);
        var material = renderer.Material!;
        Assert.Same(maps[1], material.GetTexture("_LightMap"));
        Assert.Equal(new(0.1f, 0.2f, 0.5f, 0.25f), material.GetVector("_LightMapArea"));
    }

    [Theory]
    [InlineData(2.4f, 2)]
    [InlineData(2.6f, 3)]
    public void Adaptive_tiles_stretch_until_another_one_fits(float width, int tiles)
    {
        Place<Camera>("camera", default);
        var renderer = Place<SpriteRenderer>("floor", new(0, 0, 10));
        renderer.Sprite = new Sprite("tile", new Texture("tile", 8, 8), new Rect(0, 0, 8, 8)) { Unit = 8 };
        (renderer.DrawMode, renderer.TileMode, renderer.Size, renderer.FlipY) =
            (SpriteDrawMode.Tiled, SpriteTileMode.Adaptive, new(width, 1), true);
        _world.Draw(_queue);
        Assert.Equal(tiles * 4, _queue.Vertices.Length);
        Assert.Equal((-width / 2, 0.5f), (_queue.Vertices[0].Position.X, _queue.Vertices[0].Position.Y));
    }

    [Theory]
    [InlineData(TrailTextureMode.Stretch, 0.75f, 1)]
    [InlineData(TrailTextureMode.Tile, 3, 4)]
    [InlineData(TrailTextureMode.DistributePerSegment, 0.5f, 1)]
    [InlineData(TrailTextureMode.RepeatPerSegment, 1, 2)]
    public void A_trail_lays_its_picture_along_its_segments(TrailTextureMode mode, float middle, float end)
    {
        Place<Camera>("camera", default);
        var trail = Place<TrailRenderer>("trail", new(-2, 0, 10));
        (trail.Time, trail.TextureMode, trail.EndWidth) = (100, mode, 1);
        foreach (float x in (float[])[-2, -1, 2])
        {
            trail.Transform.LocalPosition = new(x, 0, 10);
            _world.NextFrame();
        }
        _world.Draw(_queue);
        Assert.Equal([0, middle, end], _queue.Vertices.ToArray().Select(vertex => vertex.Uv.X).Distinct().Order());
    }

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void A_ribbon_is_rounded_on_the_outside_of_a_bend(float side)
    {
        Vector3[] path = [new(-5, 0, 0), default, new(0, 5 * side, 0)];
        RibbonPoint[] points = [.. path.Select(position => new RibbonPoint(position, 2, Color.White, 0))];
        _queue.Begin(View.OfScreen);
        Ribbon.Draw(_queue, points, null, null, new(-Vector3.UnitZ, CornerVertices: 4));

        var outside = _queue.Vertices.ToArray().Select(vertex => vertex.Position).Where(at => at.X > 0.01f && at.Y * side < -0.01f);
        Assert.Equal(3, outside.Distinct().Count());
        Assert.All(outside, at => Assert.Equal(1, at.Length(), 0.001f));
    }
}
