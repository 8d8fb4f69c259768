/*
 * Turns blended grading values into a 256 by 16 texture that is kept until the values change. The
 * table copies the values, builds a grader that works out the constant factors once, and runs each
 * of the 4096 pixels through it. The grader adjusts the colour first and then mixes in the
 * external table, if there is one.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Colour grading baked into a lookup table, so that it costs two texture reads however much of it is used. The table is a strip of
/// squares, one for each step of blue; red runs to the right inside each and green downwards.
/// </summary>
sealed class GradingTable : IDisposable
{
    const int Steps = 16;

    Texture? _texture;
    GradingValues _baked;

    /// <summary>Bakes anew only when the values have changed.</summary>
    public Texture For(in GradingValues values)
    {
        if (_texture is not null && values == _baked) return _texture;
        _texture ??= new("colour grading", Steps * Steps, Steps);
        // Stored before the grader is made, because the grader keeps a reference to this field and
        // not a copy.
        _baked = values;
        var grader = new Grader(in _baked);
        var pixels = System.Runtime.InteropServices.MemoryMarshal.Cast<byte, uint>(_texture.Pixels.AsSpan());
        for (int i = 0; i < pixels.Length; i++)
        {
            // Dividing by 15 makes the outer pixels exactly 0 and 1. Pixel 275 is row 1, column
            // 19: red 3, green 1 and blue 1, each over 15.
            var graded = grader.Apply(new Vector3(i % Steps, i / (Steps * Steps), i / Steps % Steps) / (Steps - 1));
            pixels[i] = new Color(graded.X, graded.Y, graded.Z).Rgba;
        }
        _texture.Changed(0, Steps);
        return _texture;
    }

    public void Dispose() => _texture?.Dispose();
}

/// <summary>The arithmetic of colour grading, for one colour at a time. Light is taken as the square of a colour's value.</summary>
readonly ref struct Grader
{
    static readonly Vector3 Luma = new(0.299f, 0.587f, 0.114f);

    readonly ref readonly GradingValues _values;
    readonly Vector3 _filter, _lift, _gain, _power;
    readonly Quaternion _hueShift;

    public Grader(ref readonly GradingValues values)
    {
        _values = ref values;
        var balance = Vector3.One + new Vector3(0.2f, 0, -0.2f) * values.Temperature + new Vector3(0.1f, -0.1f, 0.1f) * values.Tint;
        var filter = new Vector3(values.ColorFilter.R, values.ColorFilter.G, values.ColorFilter.B);
        // Dividing by the balance's own luma keeps a grey as bright as before. The exposure is
        // halved because light is the square of the value: one stop multiplies the value by 1.414
        // and the light by 2.
        _filter = filter * balance / Vector3.Dot(balance, Luma) * MathF.Pow(2, values.PostExposure / 2);
        _lift = Wheel(values.Lift);
        _gain = Vector3.One + Wheel(values.Gain);
        // The floor of 0.01 keeps the power positive and at most 100. A gamma of 1 gives a power
        // of 0.5, which lifts 0.25 to 0.5.
        _power = Vector3.One / Vector3.Max(Vector3.One + Wheel(values.Gamma), new(0.01f));
        // The axis is the line of greys, so turning the hue leaves them unchanged.
        _hueShift = Quaternion.CreateFromAxisAngle(Vector3.Normalize(Vector3.One), float.DegreesToRadians(values.HueShift));
    }

    public Vector3 Apply(Vector3 color)
    {
        ref readonly var values = ref _values;
        if (values.GradingMode != GradingMode.External) color = Adjust(color);
        if (values.ExternalLut is not { IsDestroyed: false } table) return color;
        return Vector3.Lerp(color, LookUp(table, color), values.LutContribution);
    }

    static Vector3 Wheel(Vector4 wheel) => wheel.AsVector3() + new Vector3(wheel.W);

    Vector3 Adjust(Vector3 color)
    {
        ref readonly var values = ref _values;
        // Contrast pivots on 0.5: at 1 it moves 0.75 to 1, and at -1 everything becomes 0.5.
        color = (color * _filter - new Vector3(0.5f)) * (1 + values.Contrast) + new Vector3(0.5f);
        color = new(Vector3.Dot(color, values.MixerRed), Vector3.Dot(color, values.MixerGreen), Vector3.Dot(color, values.MixerBlue));
        // Lift counts fully at black and not at all at 1. Negatives are cut here because MathF.Pow
        // gives NaN for them with a fractional power.
        color = Vector3.Max(color * _gain + _lift * (Vector3.One - color), Vector3.Zero);
        if (_power != Vector3.One) color = new(MathF.Pow(color.X, _power.X), MathF.Pow(color.Y, _power.Y), MathF.Pow(color.Z, _power.Z));

        // The hue is read before the shift, so the curve refers to the unshifted colour.
        float saturation = (1 + values.Saturation) * values.HueVsSatCurve.At(HueOf(color));
        color = Vector3.Transform(color, _hueShift);
        // A saturation above 1 extrapolates away from grey and can push a channel below 0, hence
        // the second cut.
        color = Vector3.Max(Vector3.Lerp(new(Vector3.Dot(color, Luma)), color, saturation), Vector3.Zero);
        if (values.GradingMode == GradingMode.HighDefinitionRange) color = Vector3.SquareRoot(MapTones(color * color, values.Tonemapper));
        // The curves clamp their input to 0 to 1, so even identity curves cut off what is brighter
        // than white.
        return new(
            values.RedCurve.At(values.MasterCurve.At(color.X)),
            values.GreenCurve.At(values.MasterCurve.At(color.Y)),
            values.BlueCurve.At(values.MasterCurve.At(color.Z)));
    }

    static Vector3 MapTones(Vector3 light, Tonemapper tonemapper)
    {
        const float shoulder = 0.5f;
        if (tonemapper == Tonemapper.None) return light;
        if (tonemapper == Tonemapper.Filmic)
            return light * (light * 2.51f + new Vector3(0.03f)) / (light * (light * 2.43f + new Vector3(0.59f)) + new Vector3(0.14f));
        // Up to 0.5 light passes unchanged; the excess is squeezed towards a limit of 0.5, so the
        // sum stays below 1. Light of 1 becomes 0.75.
        var excess = Vector3.Max(light - new Vector3(shoulder), Vector3.Zero);
        return light - excess + excess / (Vector3.One + excess / (1 - shoulder));
    }

    /// <summary>From red at 0 through green and blue to red at 1.</summary>
    static float HueOf(Vector3 color)
    {
        // Pure green gives a third of a turn; pure blue gives minus a third, which wraps to two
        // thirds. Greys give 0.
        float turns = MathF.Atan2(1.732f * (color.Y - color.Z), 2 * color.X - color.Y - color.Z) / MathF.Tau;
        return turns < 0 ? turns + 1 : turns;
    }

    static Vector3 LookUp(Texture table, Vector3 color)
    {
        int steps = table.Height;
        var cell = Vector3.Clamp(color, Vector3.Zero, Vector3.One) * (steps - 1);
        float square = MathF.Floor(cell.Z);
        // The half pixel aims at pixel centres, so bilinear reading does not bleed into the
        // neighbouring square.
        var uv = new Vector2(square * steps + cell.X + 0.5f, cell.Y + 0.5f) / new Vector2(table.Width, steps);
        var lower = TextureSampling.ColorAt(table, uv, isBilinear: true);
        var upper = TextureSampling.ColorAt(table, uv + new Vector2((float)steps / table.Width, 0), isBilinear: true);
        // Blue is blended by hand between two squares: with 16 steps, 0.5 falls at 7.5, halfway
        // between squares 7 and 8. At full blue the weight is 0, so the read beyond the last
        // square does not count.
        var found = Color.Lerp(lower, upper, cell.Z - square);
        return new(found.R, found.G, found.B);
    }
}
