using System.Numerics;

namespace Kelvarin.Content;

/// <summary>Indexed triangles in the units of the drawings. The cross product of a triangle's first two edges points outwards.</summary>
sealed record Surface(Vector3[] Points, Vector3[] Normals, int[] Triangles);

/// <summary>Meshes a skin: one vertex in each grid cell that its surface crosses, and one quad around each crossed grid edge.</summary>
sealed class SurfaceNets
{
    /// <summary>Cells along the side of a block, which is sampled only once when it is far from the surface.</summary>
    const int Block = 4;
    const float FarCells = 5.5f, MaxCells = 30e6f;

    readonly Skin _skin;
    readonly float _cell;
    readonly Vector3 _origin;
    readonly int _width, _height, _depth;
    readonly int[] _strides, _corners;
    readonly float[] _distances;

    SurfaceNets(Skin skin)
    {
        (_skin, _cell) = (skin, skin.Cell);
        // The fraction keeps flat faces at round coordinates off the grid planes.
        var margin = new Vector3(skin.Solids.Max(shape => shape.Blend) / 2 + 2.13f * _cell);
        _origin = skin.Solids.Select(shape => shape.Min).Aggregate(Vector3.Min) - margin;
        var cells = (skin.Solids.Select(shape => shape.Max).Aggregate(Vector3.Max) + margin - _origin) / _cell;
        if (!(cells.X * cells.Y * cells.Z < MaxCells))
            throw new ContentException(skin.Location, $"this skin is too large for cells of {_cell} units: raise its cell, or split it");
        (_width, _height, _depth) = (WholeBlocks(cells.X), WholeBlocks(cells.Y), WholeBlocks(cells.Z));
        _strides = [1, _width, _width * _height];
        _corners =
        [
            .. Enumerable.Range(0, 8).Select(corner => (int)Vector3.Dot(Corner(corner), new(1, _width, 0)) + (corner >> 2) * _strides[2]),
        ];
        _distances = new float[_width * _height * _depth];
    }

    /// <exception cref="ContentException">The skin is too large, or nothing of it is left.</exception>
    public static Surface Mesh(Skin skin)
    {
        var nets = new SurfaceNets(skin);
        Parallel.For(0, nets._depth / Block, nets.SampleLayer);
        var (points, triangles) = nets.Connect();
        if (triangles.Length == 0)
            throw new ContentException(skin.Location, "this skin has no surface: it is cut away, or thinner than its cell");
        var normals = new Vector3[points.Length];
        Parallel.For(0, points.Length, i => normals[i] = nets.MoveOntoSurface(ref points[i]));
        return new(points, normals, triangles);
    }

    static int WholeBlocks(float cells) => ((int)(cells / Block) + 1) * Block;

    static Vector3 Corner(int index) => new(index & 1, index >> 1 & 1, index >> 2);

    void SampleLayer(int layer)
    {
        for (int y = 0; y < _height; y += Block)
            for (int x = 0; x < _width; x += Block) SampleBlock(x, y, layer * Block);
    }

    void SampleBlock(int left, int top, int back)
    {
        float middle = _skin.Distance(_origin + new Vector3(left + 1.5f, top + 1.5f, back + 1.5f) * _cell);
        bool isFar = Math.Abs(middle) > FarCells * _cell;
        for (int i = 0; i < Block * Block * Block; i++)
        {
            int x = left + i % Block, y = top + i / Block % Block, z = back + i / (Block * Block);
            _distances[x + y * _width + z * _strides[2]] = isFar ? middle : _skin.Distance(_origin + new Vector3(x, y, z) * _cell);
        }
    }

    (Vector3[] Points, int[] Triangles) Connect()
    {
        List<Vector3> points = [];
        List<int> triangles = [];
        var vertexOfCell = new int[_distances.Length];
        for (int row = 0; row < (_depth - 1) * _height; row++)
        {
            var (z, y) = Math.DivRem(row, _height);
            for (int x = 0, cell = row * _width; x < _width - 1 && y < _height - 1; x++, cell++)
            {
                if (Math.Abs(_distances[cell]) > FarCells * _cell || MeanCrossing(cell) is not { } crossing) continue;
                vertexOfCell[cell] = points.Count;
                points.Add(_origin + (new Vector3(x, y, z) + crossing) * _cell);
                if (x > 0 && y > 0 && z > 0) AddQuads(cell, vertexOfCell, triangles);
            }
        }
        return ([.. points], [.. triangles]);
    }

    /// <summary>The mean of the points where the surface crosses the cell's edges, from 0 to 1; null if it crosses none.</summary>
    Vector3? MeanCrossing(int cell)
    {
        int inside = 0;
        foreach (int offset in _corners) inside += _distances[cell + offset] < 0 ? 1 : 0;
        if (inside is 0 or 8) return null;
        var (sum, count) = (Vector3.Zero, 0);
        for (int corner = 0; corner < 8; corner++)
        {
            for (int axis = 0; axis < 3; axis++)
            {
                float from = _distances[cell + _corners[corner]], to = _distances[cell + _corners[corner | 1 << axis]];
                if (from < 0 == to < 0) continue;
                sum += Corner(corner).WithElement(axis, from / (from - to));
                count++;
            }
        }
        return sum / count;
    }

    void AddQuads(int cell, int[] vertices, List<int> triangles)
    {
        for (int axis = 0; axis < 3; axis++)
        {
            bool isInside = _distances[cell] < 0;
            if (isInside == _distances[cell + _strides[axis]] < 0) continue;
            var (u, v) = (_strides[(axis + 1) % 3], _strides[(axis + 2) % 3]);
            if (!isInside) (u, v) = (v, u);
            int first = vertices[cell], opposite = vertices[cell - u - v];
            triangles.AddRange([first, vertices[cell - u], opposite, first, opposite, vertices[cell - v]]);
        }
    }

    /// <summary>Returns the normal there. It comes from the distance field, so it stays smooth however coarse the mesh gets.</summary>
    Vector3 MoveOntoSurface(ref Vector3 point)
    {
        var gradient = _skin.Gradient(point, _cell * 0.7f) + new Vector3(1e-6f);
        var normal = Vector3.Normalize(gradient);
        point -= normal * Math.Clamp(_skin.Distance(point) / gradient.Length(), -_cell / 3, _cell / 3);
        return normal;
    }
}
