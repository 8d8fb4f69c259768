using System.Numerics;

namespace Kelvarin.Game;

/// <summary>Where the generated town lies on the screen, and which of its cells are in view.</summary>
readonly struct TownView
{
    public const float Cell = 240;

    /// <summary>The width of the world in units of the town: about one logical unit each at the standard zoom.</summary>
    const double WorldWidth = 1e8;

    /// <summary>The length of a metre in the world at the latitude that <see cref="WorldWidth"/> was chosen for.</summary>
    const double StandardMetre = 2.9e-8;

    /// <summary>The town's axes on the screen, for one unit, y up. The town is turned by 24 degrees.</summary>
    public readonly Vector2 Right, Down;

    /// <summary>The cell in the middle of the view, and where its upper left corner is on the screen.</summary>
    public readonly long Column, Row;
    readonly Vector2 _corner;

    /// <summary>Cells from the middle one to the farthest that can be in view.</summary>
    public readonly int Reach;

    readonly Vector2 _half;

    public TownView(MapCamera camera, Rect area)
    {
        // Near the poles the map is stretched, so the town is drawn in doubled cells there.
        double units = WorldWidth / Math.Pow(2, Math.Max(0, Math.Round(Math.Log2(camera.Metre / StandardMetre))));
        float scale = (float)(camera.Scale / units);
        var (sin, cos) = MathF.SinCos(24 * MathF.PI / 180);
        (Right, Down) = (new Vector2(cos, -sin) * scale, new Vector2(-sin, -cos) * scale);

        double x = (cos * camera.Center.X + sin * camera.Center.Y) * units, y = (cos * camera.Center.Y - sin * camera.Center.X) * units;
        (Column, Row) = ((long)Math.Floor(x / Cell), (long)Math.Floor(y / Cell));
        _corner = area.Center - Right * (float)(x - Column * (double)Cell) - Down * (float)(y - Row * (double)Cell);
        _half = area.Size / 2 + new Vector2(Cell * scale);
        Reach = (int)MathF.Ceiling(area.Size.Length() / 2 / (Cell * scale)) + 1;
    }

    /// <summary>The upper left corner of a cell, counted from the middle one.</summary>
    public Vector2 CornerOf(int column, int row) => _corner + (Right * column + Down * row) * Cell;

    /// <summary>Whether anything of a cell can be in view; its houses may stand out by half a cell.</summary>
    public bool Shows(Vector2 corner, Rect area)
    {
        var way = Vector2.Abs(corner + (Right + Down) * (Cell / 2) - area.Center);
        return way.X < _half.X && way.Y < _half.Y;
    }
}

/// <summary>Draws the generated town that lies under the map.</summary>
public sealed partial class TownLayer : Graphic, IContentValidator
{
    /// <summary>By <see cref="TownBlock"/>.</summary>
    [Stored] Sprite[] _blocks = [];
    [Stored] Sprite _avenue, _bridge, _boat;

    internal MapCamera? Camera { get; set; }

    public IEnumerable<string> Validate()
    {
        int kinds = Enum.GetValues<TownBlock>().Length;
        if (_blocks.Length != kinds) yield return $"_blocks needs a picture for each of the {kinds} kinds of block";
    }

    protected override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        if (Camera is null) return;
        var area = RectTransform.Rect;
        // The streets
        queue.Simple(null, area, color.Rgba, world);
        var origin = new Vector2(world.M41, world.M42);
        var view = new TownView(Camera, area);

        DrawRiver(queue, view, area, origin);
        DrawAvenues(queue, view, area, origin);
        for (int row = -view.Reach; row <= view.Reach; row++)
        {
            for (int column = -view.Reach; column <= view.Reach; column++)
            {
                var corner = view.CornerOf(column, row);
                if (!view.Shows(corner, area)) continue;
                var block = Town.BlockAt(view.Column + column, view.Row + row);
                if (block < TownBlock.River) DrawSprite(queue, _blocks[(int)block], corner + origin, view.Right, view.Down);
            }
        }
    }

    void DrawRiver(DrawQueue queue, in TownView view, Rect area, Vector2 origin)
    {
        for (int row = -view.Reach; row <= view.Reach; row++)
        {
            for (int column = -view.Reach; column <= view.Reach; column++)
            {
                var corner = view.CornerOf(column, row);
                if (!view.Shows(corner, area)) continue;
                var (x, y) = (view.Column + column, view.Row + row);
                var block = Town.BlockAt(x, y);
                if (block < TownBlock.River) continue;
                DrawSprite(queue, _blocks[(int)block], corner + origin, view.Right, view.Down);
                if (block != TownBlock.River || Town.Hash(x, y) % 3 != 0) continue;
                var boat = corner + (view.Right * 50 + view.Down * (60 + Town.Hash(y, x) % 40)) + origin;
                DrawSprite(queue, _boat, boat, view.Right, view.Down);
            }
        }
    }

    void DrawAvenues(DrawQueue queue, in TownView view, Rect area, Vector2 origin)
    {
        // An avenue's picture has the street in its middle.
        float half = _avenue.NaturalSize.Y / 2;
        for (int row = -view.Reach; row <= view.Reach; row++)
        {
            for (int column = -view.Reach; column <= view.Reach; column++)
            {
                var corner = view.CornerOf(column, row);
                if (!view.Shows(corner, area)) continue;
                var (x, y) = (view.Column + column, view.Row + row);
                if (Town.IsAvenue(y)) DrawSprite(queue, _avenue, corner + origin - view.Down * half, view.Right, view.Down);
                if (!Town.IsAvenue(x)) continue;
                DrawSprite(queue, _avenue, corner + origin + view.Right * half, view.Down, -view.Right);
                if (!Town.HasBridge(x, y)) continue;
                var bridge = (new Vector2(0, TownView.Cell) - _bridge.NaturalSize) / 2;
                DrawSprite(queue, _bridge, corner + origin + view.Right * bridge.X + view.Down * bridge.Y, view.Right, view.Down);
            }
        }
    }

    /// <summary>Draws a picture with its upper left corner at a point, along two axes for one unit.</summary>
    static void DrawSprite(DrawQueue queue, Sprite sprite, Vector2 corner, Vector2 right, Vector2 down)
    {
        if (sprite.IsDestroyed) return;
        var (outset, size, uv) = (sprite.Outset, sprite.Size, sprite.Uv);
        var upperLeft = corner - right * outset.X - down * outset.W;
        var (width, height) = (right * size.X, down * size.Y);
        var quad = queue.Quads(sprite.Texture, null, 1);
        Set(ref quad[0], upperLeft + height, new(uv.X, uv.YMax));
        Set(ref quad[1], upperLeft, new(uv.X, uv.Y));
        Set(ref quad[2], upperLeft + width, new(uv.XMax, uv.Y));
        Set(ref quad[3], upperLeft + width + height, new(uv.XMax, uv.YMax));
    }

    static void Set(ref Vertex vertex, Vector2 point, Vector2 uv) =>
        (vertex.Position, vertex.Uv, vertex.Color) = (new(point, 0), uv, uint.MaxValue);
}
