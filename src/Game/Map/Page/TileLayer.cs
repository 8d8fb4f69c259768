namespace Kelvarin.Game;

/// <summary>Draws the pictures of the tile server that the settings name, if any. Missing ones leave the town below visible.</summary>
public sealed partial class TileLayer : Graphic
{
    /// <summary>Logical units of a tile's side; it is shown from 0.7 to 1.4 times as large.</summary>
    const double TileSize = 384;

    const double FadeTime = 0.25;

    [Stored] Label _credit;

    MapTiles? _tiles;

    internal MapCamera? Camera { get; set; }

    protected override void OnWake()
    {
        var settings = Logic.Settings;
        if (MapTiles.IsAddress(settings.MapTiles))
        {
            _tiles = new(settings.MapTiles, Path.Combine(GameFolder.Root, "MapTiles"));
            Own(_tiles);
            _credit.Text = settings.MapTilesCredit;
        }
        else if (settings.MapTiles != "")
        {
            Log.Warning("MapTiles in settings.json must be an http address with {z}, {x} and {y}");
        }
        _credit.Object.IsActive = _tiles is not null;
    }

    /// <summary>Whether every tile in view is shown in full, so that nothing below can be seen.</summary>
    internal bool CoversView()
    {
        if (_tiles is null) return false;
        double now = World.Clock.UnscaledTime;
        var tiles = new TilesInView(Camera!, RectTransform.Rect);
        bool isCovered = tiles.FillView;
        // Asks for each of them, so that all are loaded.
        foreach (var (id, _) in tiles)
            if (_tiles.Get(id, now) is not { Texture: not null } tile || now < tile.Since + FadeTime) isCovered = false;
        return isCovered;
    }

    protected override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        if (_tiles is null || Camera is null) return;
        double now = World.Clock.UnscaledTime;
        var view = RectTransform.Rect;
        int first = queue.Vertices.Length;
        foreach (var (id, area) in new TilesInView(Camera, view))
        {
            if (_tiles.Get(id, now) is not { Texture: { } texture } tile) continue;
            float alpha = (float)Math.Clamp((now - tile.Since) / FadeTime, 0, 1);
            var place = area with { X = area.X + world.M41, Y = area.Y + world.M42 };
            queue.Quad(texture, place, new(0, 0, 1, 1), color.WithAlpha(color.A * alpha).Rgba);
        }
        MapShade.Apply(queue.VerticesFrom(first), view with { X = view.X + world.M41, Y = view.Y + world.M42 });
    }

    /// <summary>The tiles of the level that suits the zoom, with their places in the view.</summary>
    ref struct TilesInView
    {
        readonly Rect _view;
        readonly Vector2 _corner;
        readonly double _side;
        readonly long _left, _top;
        readonly int _level, _columns, _rows;
        int _next = -1;

        public TilesInView(MapCamera camera, Rect view)
        {
            _view = view;
            _level = Math.Clamp((int)Math.Round(Math.Log2(camera.Scale / TileSize)), 0, MapTiles.MaxLevel);
            double count = Math.Pow(2, _level);
            _side = camera.Scale / count;
            double left = camera.Center.X * count - view.Width / 2 / _side, top = camera.Center.Y * count - view.Height / 2 / _side;
            (_left, _top) = ((long)Math.Floor(left), (long)Math.Floor(top));
            _corner = new((float)((_left - left) * _side), (float)((_top - top) * _side));
            _columns = (int)Math.Ceiling((view.Width - _corner.X) / _side);
            _rows = (int)Math.Ceiling((view.Height - _corner.Y) / _side);
        }

        /// <summary>False at the map's upper and lower ends.</summary>
        public readonly bool FillView => IsOnMap(_top) && IsOnMap(_top + _rows - 1);

        public readonly TilesInView GetEnumerator() => this;

        public bool MoveNext()
        {
            do _next++;
            while (_next < _columns * _rows && !IsOnMap(_top + _next / _columns));
            return _next < _columns * _rows;
        }

        readonly bool IsOnMap(long row) => row >= 0 && row < 1L << _level;

        public readonly (TileId Id, Rect Area) Current
        {
            get
            {
                int column = _next % _columns, row = _next / _columns;
                // The map goes on across the date line.
                var id = new TileId(_level, (int)(_left + column & (1L << _level) - 1), (int)(_top + row));
                float x = _view.X + _corner.X + (float)(column * _side), y = _view.YMax - _corner.Y - (float)((row + 1) * _side);
                return (id, new(x, y, (float)_side, (float)_side));
            }
        }
    }
}
