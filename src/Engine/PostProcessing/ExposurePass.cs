using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Measures a picture's brightness into a single pixel, which never leaves the graphics device.</summary>
sealed class ExposurePass : IDisposable
{
    readonly Material _measure = new("exposure", "post_exposure");
    RenderTexture _current = new("exposure", 1, 1, 0), _previous = new("exposure", 1, 1, 0);
    bool _hasHistory;

    /// <summary>The next picture is exposed right at once.</summary>
    public void Forget() => _hasHistory = false;

    /// <summary>Returns the pixel that holds the exposure factor, as post.glsl reads it.</summary>
    public RenderTexture Draw(DrawQueue queue, RenderTexture source, in ExposureValues values, float seconds)
    {
        (_current, _previous) = (_previous, _current);
        bool adapts = _hasHistory && values.EyeAdaptation == EyeAdaptation.Progressive;
        float up = adapts ? 1 - MathF.Exp(-seconds * values.SpeedUp) : 1;
        float down = adapts ? 1 - MathF.Exp(-seconds * values.SpeedDown) : 1;
        _measure.Set("_Previous", _previous);
        _measure.Set("_Adaptation", new Vector4(up, down, 0, 0));
        _measure.Set("_Range", new Vector4(values.MinExposure, Math.Max(values.MaxExposure, values.MinExposure), values.KeyValue, 0));
        queue.Blit(source, _current, _measure);
        _hasHistory = true;
        return _current;
    }

    public void Dispose()
    {
        _current.Dispose();
        _previous.Dispose();
    }
}
