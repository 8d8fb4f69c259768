namespace Kelvarin.Game;

/// <param name="Corner">The upper left corner in the view.</param>
readonly record struct TownCell(long Column, long Row, Vector2 Corner);

/// <summary>Where the generated town lies in the view. Enumerates the cells that can be seen, from the far ones to the near ones.</summary>
readonly struct TownView
{
    public const float Cell = 240;

    /// <summary>The width of the world in units of the town: about one logical unit each at the standard zoom.</summary>
    const double WorldWidth = 1e8;

    /// <summary>The length of a metre in the world at the latitude that <see cref="WorldWidth"/> was chosen for.</summary>
    const double StandardMetre = 2.9e-8;

    /// <summary>One unit to the right and down in the town, which is turned by 24 degrees; the view has y up.</summary>
    public readonly Vector2 Right, Down;

    /// <summary>The cell in the middle of the view.</summary>
    readonly long _column, _row;
    readonly Vector2 _corner, _center, _half;

    /// <summary>Cells from the middle one to the farthest that can be seen.</summary>
    readonly int _reach;

    public TownView(MapCamera camera, Rect area)
    {
        // Near the poles the map is stretched, so the town is drawn in doubled cells there.
        double units = WorldWidth / Math.Pow(2, Math.Max(0, Math.Round(Math.Log2(camera.Metre / StandardMetre))));
        float scale = (float)(camera.Scale / units);
        var (sin, cos) = MathF.SinCos(24 * MathF.PI / 180);
        (Right, Down) = (new Vector2(cos, -sin) * scale, new Vector2(-sin, -cos) * scale);

        double x = (cos * camera.Center.X + sin * camera.Center.Y) * units, y = (cos * camera.Center.Y - sin * camera.Center.X) * units;
        (_column, _row) = ((long)Math.Floor(x / Cell), (long)Math.Floor(y / Cell));
        _center = area.Center;
        _corner = _center - Right * (float)(x - _column * (double)Cell) - Down * (float)(y - _row * (double)Cell);
        // Houses may stand out of their cell by half of it.
        _half = area.Size / 2 + new Vector2(Cell * scale);
        _reach = (int)MathF.Ceiling(area.Size.Length() / 2 / (Cell * scale)) + 1;
    }

    public Enumerator GetEnumerator() => new(this);

    public struct Enumerator(TownView view)
    {
        readonly int _side = 2 * view._reach + 1;
        int _next = -1;

        public TownCell Current { get; private set; }

        public bool MoveNext()
        {
            while (++_next < _side * _side)
            {
                int column = _next % _side - view._reach, row = _next / _side - view._reach;
                var corner = view._corner + (view.Right * column + view.Down * row) * Cell;
                var way = Vector2.Abs(corner + (view.Right + view.Down) * (Cell / 2) - view._center);
                if (way.X >= view._half.X || way.Y >= view._half.Y) continue;
                Current = new(view._column + column, view._row + row, corner);
                return true;
            }
            return false;
        }
    }
}
