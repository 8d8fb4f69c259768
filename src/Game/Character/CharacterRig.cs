namespace Kelvarin.Game;

/// <summary>Places a character's layers from the values of its parameters, and draws them.</summary>
public sealed class CharacterRig(CharacterRigData data)
{
    /// <summary>A bent layer is drawn in this many horizontal strips.</summary>
    const int BendStrips = 8;

    readonly LayerState[] _states = new LayerState[data.Layers.Length];

    /// <inheritdoc cref="CharacterRigData.Canvas"/>
    public Rect Canvas => data.Canvas;

    public Texture[] Textures { get; set; } = [];

    /// <summary>The parameters in this frame.</summary>
    public float[] Values { get; } = new float[Math.Max(data.Parameters.Length, Enum.GetValues<CharacterParameter>().Length)];

    /// <summary>What each frame's <see cref="Values"/> start from.</summary>
    public float[] InitialValues { get; } = new float[data.Parameters.Length];

    /// <summary>Of each layer, before its bindings are added.</summary>
    public float[] InitialOpacities { get; } = [.. data.Layers.Select(_ => 1f)];

    /// <summary>Multiplied with each layer's opacity; set by the pose.</summary>
    public float[] PoseOpacities { get; } = [.. data.Layers.Select(_ => 1f)];

    public ref float this[CharacterParameter parameter] => ref Values[(int)parameter];

    /// <summary>-1 for an unknown name.</summary>
    public int IndexOfParameter(string name) => Array.IndexOf(data.Parameters, name);

    /// <summary>-1 for an unknown name.</summary>
    public int IndexOfLayer(string name) => Array.FindIndex(data.Layers, layer => layer.Name == name);

    /// <summary>As drawn in this frame, with that of its parents.</summary>
    public float OpacityOf(int layer) => _states[layer].Opacity;

    /// <summary>Whether a point of model space lies in a layer's rectangle, where that is now.</summary>
    public bool Contains(int layer, Vector2 point) =>
        Matrix3x2.Invert(_states[layer].Transform, out var toLayer) && data.Layers[layer].Area.Contains(Vector2.Transform(point, toLayer));

    public void ResetValues()
    {
        Array.Clear(Values);
        InitialValues.CopyTo(Values, 0);
    }

    /// <summary>Applies <see cref="Values"/> to the layers.</summary>
    public void PlaceLayers()
    {
        for (int i = 0; i < _states.Length; i++)
        {
            var layer = data.Layers[i];
            var (move, scale, turn, opacity, bend) = (Vector2.Zero, Vector2.One, 0f, InitialOpacities[i], 0f);
            foreach (var binding in layer.Bindings)
            {
                float value = binding.Curve?.At(Values[binding.Parameter]) ?? Values[binding.Parameter];
                move += binding.Move * value;
                scale += binding.Scale * value;
                turn += binding.Turn * value;
                opacity += binding.Opacity * value;
                bend += binding.Bend * value;
            }
            var transform = Matrix3x2.CreateScale(scale, layer.Pivot) * Matrix3x2.CreateRotation(float.DegreesToRadians(turn), layer.Pivot);
            transform.Translation += move;
            var parent = layer.Parent < 0 ? new LayerState(Matrix3x2.Identity, 1, 0) : _states[layer.Parent];
            _states[i] = new(transform * parent.Transform, Math.Clamp(opacity, 0, 1) * PoseOpacities[i] * parent.Opacity, bend);
        }
    }

    /// <summary>Adds the visible layers to the queue; <paramref name="toWorld"/> starts from model space.</summary>
    public void Draw(DrawQueue queue, in Matrix4x4 toWorld, Color color, Material? material)
    {
        for (int i = 0; i < _states.Length; i++)
        {
            var (layer, state) = (data.Layers[i], _states[i]);
            if (layer.Texture < 0 || state.Opacity <= 0 || Textures[layer.Texture].IsDestroyed) continue;
            var quads = queue.Quads(Textures[layer.Texture], material, state.Bend == 0 ? 1 : BendStrips);
            uint rgba = (color with { A = color.A * state.Opacity }).Rgba;
            FillStrips(quads, layer, state.Bend, new Matrix4x4(state.Transform) * toWorld, rgba);
        }
    }

    /// <summary>Fills a layer's rectangle, where that is now, with a plain colour.</summary>
    public void DrawArea(DrawQueue queue, int layer, in Matrix4x4 toWorld, Color color) =>
        FillStrips(queue.Quads(null, null, 1), data.Layers[layer], bend: 0, new Matrix4x4(_states[layer].Transform) * toWorld, color.Rgba);

    static void FillStrips(Span<Vertex> vertices, CharacterLayer layer, float bend, in Matrix4x4 toWorld, uint color)
    {
        int strips = vertices.Length / 4;
        float hangingLength = Math.Max(1, layer.Area.YMax - layer.Pivot.Y);
        for (int i = 0; i < vertices.Length; i++)
        {
            // Lower left, upper left, upper right, lower right.
            var (strip, corner) = Math.DivRem(i, 4);
            var share = new Vector2(corner / 2, (strip + (corner is 0 or 3 ? 1f : 0)) / strips);
            var point = layer.Area.Min + layer.Area.Size * share;
            float hanging = Math.Max(0, point.Y - layer.Pivot.Y) / hangingLength;
            point.X += bend * hanging * hanging;
            vertices[i].Position = Vector3.Transform(new(point, 0), toWorld);
            vertices[i].Uv = layer.Uv.Min + layer.Uv.Size * share;
            vertices[i].Color = color;
        }
    }

    readonly record struct LayerState(Matrix3x2 Transform, float Opacity, float Bend);
}
