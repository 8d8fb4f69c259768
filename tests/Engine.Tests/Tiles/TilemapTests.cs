using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

public sealed class TilemapTests : TileWorld
{
    static readonly Texture Atlas = new("tiles", 400, 100);

    static Sprite SpriteAt(int index) => new("tile", Atlas, new Rect(index * 100, 0, 100, 100)) { Unit = 100 };

    DrawQueue Draw(DrawQueue? queue = null)
    {
        queue ??= new DrawQueue();
        queue.Reset();
        World.Draw(queue);
        return queue;
    }

    static void AddCamera() => At(default).Add(new Camera { Orthographic = true, NearClipPlane = -1, SortAxis = Vector3.UnitY });

    [Theory]
    [InlineData(true, false, false)]
    [InlineData(false, false, false)]
    [InlineData(true, true, false)]
    [InlineData(true, false, true)]
    [InlineData(false, false, true)]
    public void A_body_pressed_against_a_tiled_wall_slides_along_it_without_snagging(bool isBox, bool hasComposite, bool movesByPosition)
    {
        // Ragged on the far side, so that the walls consist of many shapes.
        var map = Room(string.Join('\n', Enumerable.Range(0, 30).Select(y => y % 2 == 0 ? "##" : ".#")));
        if (hasComposite) map.Object.Add<CompositeCollider2D>();
        map.Get<TilemapCollider2D>()!.UsedByComposite = hasComposite;
        Collider2D shape = isBox ? new BoxCollider2D { Size = new(0.8f) } : new CircleCollider2D { Radius = 0.4f };
        var body = AddBody(At(new(2.5f, 1)), shape);
        body.Material = new PhysicsMaterial2D { Friction = 0 };

        for (int step = 0; step < 300; step++)
        {
            var velocity = new Vector2(-6, 4);
            if (movesByPosition) body.MovePosition(body.Position + velocity * World.Clock.FixedStep);
            else body.Velocity = velocity;
            float before = body.Position.Y;
            Frames(1, 0.020001);
            Assert.InRange(body.Position.Y - before, 0.079f, 0.081f);
        }
        Assert.InRange(body.Position.X, 2.37f, 2.45f);
    }

    [Fact]
    public void A_changed_tile_changes_the_collider_and_the_object_in_its_cell()
    {
        var map = Room("#.\n##");
        var physics = World.Part<Physics2D>();
        var lamp = new Tile { Object = new SceneObject("lamp", active: false) };
        Assert.Equal((1, 0), (physics.OverlapPoint(new(0.5f, 1.5f)), physics.OverlapPoint(new(1.5f, 1.5f))));

        map.SetTile(new(0, 1), lamp);
        map.SetTile(new(-3, 7), map.FindTile('#'));
        var placed = map.GetObject(new(0, 1))!;
        Assert.Equal((new Vector3(0.5f, 1.5f, 0), true), (placed.Transform.Position, placed.IsActiveInTree));
        Assert.Equal((0, 1), (physics.OverlapPoint(new(0.5f, 1.5f)), physics.OverlapPoint(new(-2.5f, 7.5f))));
        map.SetTile(new(0, 1), null);
        Assert.True(placed.IsDestroyed);

        map.Legend = [new() { Letter = "#", Object = lamp.Object }];
        Assert.Equal((3, 3), (map.Object.ChildCount, map.Object.Copy().ChildCount));
    }

    [Theory]
    [InlineData(CellLayout.Rectangle, CellSwizzle.XYZ)]
    [InlineData(CellLayout.Rectangle, CellSwizzle.YZX)]
    [InlineData(CellLayout.Hexagon, CellSwizzle.XZY)]
    [InlineData(CellLayout.Isometric, CellSwizzle.XYZ)]
    public void Every_point_of_a_cell_leads_back_to_that_cell(CellLayout layout, CellSwizzle swizzle)
    {
        var grid = (Grid)At(new(3, -2)).Add(new Grid { CellSize = new(2, 0.7f), CellLayout = layout, CellSwizzle = swizzle });
        grid.CellGap = new(0.02f);
        var map = (Tilemap)new SceneObject("map", grid.Object).Add(new Tilemap { Rows = "...\n..." });
        for (int i = 0; i < 49; i++)
        {
            var cell = new Vector2i(i % 7 - 3, i / 7 - 3);
            foreach (var corner in map.Layout.Outline)
            {
                var inside = map.LocalPoint(cell, Vector2.Lerp(corner, new(0.5f), 0.05f));
                Assert.Equal(cell, map.WorldToCell(map.Transform.ToWorldPoint(inside)));
            }
        }
    }

    [Fact]
    public void A_large_map_is_culled_drawn_in_one_call_and_allocates_nothing()
    {
        AddCamera();
        Tile[] legend = [new() { Letter = "a", Sprite = SpriteAt(0) }, new() { Letter = "b", Frames = [SpriteAt(1), SpriteAt(2)] }];
        string rows = string.Join('\n', Enumerable.Repeat(string.Concat(Enumerable.Repeat("ab", 50)), 100));
        At(default).Add(new Tilemap { Legend = legend, Rows = rows }).Object.Add<TilemapRenderer>();

        var queue = Draw();
        Assert.Equal(1, queue.Calls.Length);
        Assert.InRange(queue.Calls[0].Quads, 60, 400);
        Assert.Equal(0.25f, queue.Vertices[4].Uv.X);
        Frames(4, 0.3);
        Assert.Equal(0.5f, Draw(queue).Vertices[4].Uv.X);
        Assert.Equal(0, Allocated.By(() => Draw(queue)));
    }

    [Fact]
    public void Rows_sort_among_sprites_and_locked_tiles_keep_their_colour()
    {
        AddCamera();
        Tile[] legend =
        [
            new() { Letter = "a", Sprite = SpriteAt(0) },
            new() { Letter = "b", Sprite = SpriteAt(1), Flags = TileFlags.LockColor },
        ];
        var map = (Tilemap)At(default).Add(new Tilemap { Legend = legend, Rows = "a\n.\nb" });
        var renderer = map.Object.Add(new TilemapRenderer { Mode = TileRenderMode.Individual });
        At(default).Add(new SpriteRenderer { Sprite = SpriteAt(2) });
        map.SetColor(new(0, 0), Color.Black);
        map.SetColor(new(0, 2), Color.Black);
        Frames();

        var corners = Draw().Vertices.ToArray().Where((_, i) => i % 4 == 0).Select(vertex => (vertex.Uv.X, vertex.Color));
        Assert.Equal([(0, Color.Black.Rgba), (0.5f, uint.MaxValue), (0.25f, uint.MaxValue)], corners);
        renderer.IsEnabled = false;
        Assert.Equal(4, Draw().Vertices.Length);
    }

    [Fact]
    public void One_cell_can_be_turned_unless_its_tile_is_locked()
    {
        AddCamera();
        Tile[] legend =
        [
            new() { Letter = "a", Sprite = SpriteAt(0) },
            new() { Letter = "b", Sprite = SpriteAt(1), Flags = TileFlags.LockTransform },
        ];
        var map = (Tilemap)At(default).Add(new Tilemap { Legend = legend, Rows = "ab" });
        map.Object.Add<TilemapRenderer>();
        foreach (var cell in (Vector2i[])[new(0, 0), new(1, 0)]) map.SetTransform(cell, Matrix3x2.CreateScale(0.5f, 2));
        var corners = Draw().Vertices.ToArray().Where((_, i) => i % 4 == 0).Select(vertex => vertex.Position.AsVector2());
        Assert.Equal([new(-0.75f, -1), new(0, -0.5f)], corners);
        Assert.Equal(new(0.5f, 0, 0), map.CellToWorld(new(1, 0)));
    }

    [Fact]
    public void Empty_rows_and_cells_without_a_size_are_harmless()
    {
        AddCamera();
        foreach (var map in (Tilemap[])[Room(""), Room("##\n#")])
        {
            map.Legend[0].Sprite = SpriteAt(0);
            map.Object.Add(new Grid { CellSize = Vector2.Zero });
            map.Object.Add(new TilemapRenderer { ChunkSize = 0 });
            map.WorldToCell(new(float.NaN));
        }
        Frames(3);
        Assert.All(Draw().Vertices.ToArray(), vertex => Assert.True(float.IsFinite(vertex.Position.Length())));
        Assert.Equal(0, World.Part<Physics2D>().OverlapCircle(default, 5));
    }

    [Fact]
    public void A_sprite_collider_follows_its_tile_and_the_orientation_stands_sprites_up()
    {
        AddCamera();
        var map = Room("#");
        map.Legend =
        [
            new() { Letter = "#", Sprite = SpriteAt(0), ColliderType = TileCollider.Sprite, Scale = new(3, 0.2f), Rotation = 90 },
        ];
        var physics = World.Part<Physics2D>();
        Assert.Equal((1, 0), (physics.OverlapPoint(new(0.5f, 1.9f)), physics.OverlapPoint(new(0.7f, 0.5f))));

        var renderer = map.Object.Add<TilemapRenderer>();
        map.Orientation = TileOrientation.XZ;
        Assert.True(Vector3.Distance(new(0.1f, 0, 1.5f), renderer.Bounds.Extents) < 0.001f, $"{renderer.Bounds}");
        (map.Orientation, map.CustomOrientation) = (TileOrientation.Custom, Angles.ToRotation(new(0, 90, 0)));
        Assert.True(Vector3.Distance(new(0, 1.5f, 0.1f), renderer.Bounds.Extents) < 0.001f, $"{renderer.Bounds}");
    }

    [Theory]
    [InlineData(TileSortOrder.TopLeft, "abcd")]
    [InlineData(TileSortOrder.TopRight, "badc")]
    [InlineData(TileSortOrder.BottomLeft, "cdab")]
    [InlineData(TileSortOrder.BottomRight, "dcba")]
    public void Tiles_are_drawn_from_a_corner(TileSortOrder order, string expected)
    {
        AddCamera();
        Tile[] legend = [.. "abcd".Select((letter, i) => new Tile { Letter = $"{letter}", Sprite = SpriteAt(i) })];
        At(default).Add(new Tilemap { Legend = legend, Rows = "ab\ncd" }).Object.Add(new TilemapRenderer { SortOrder = order });
        Assert.Equal(expected, string.Concat(Draw().Vertices.ToArray().Where((_, i) => i % 4 == 0).Select(v => "abcd"[(int)(v.Uv.X * 4)])));
    }
}
