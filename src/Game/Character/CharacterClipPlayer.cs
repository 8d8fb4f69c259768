namespace Kelvarin.Game;

/// <summary>Plays one clip at a time. What it adds to the parameters is smoothed, so clips can interrupt each other.</summary>
sealed class CharacterClipPlayer(int parameterCount)
{
    const float SmoothingSeconds = 0.07f;

    readonly float[] _targets = new float[parameterCount], _offsets = new float[parameterCount];
    float _time;

    public bool IsLooping { get; init; }

    /// <summary>Null once it has ended.</summary>
    public CharacterClip? Clip { get; private set; }

    /// <summary>Starts from the beginning; null stops.</summary>
    public void Play(CharacterClip? clip) => (Clip, _time) = (clip, 0);

    public void Update(float seconds, float[] values)
    {
        _time += seconds;
        if (Clip is not null && _time >= Clip.Duration)
        {
            if (IsLooping) _time %= Clip.Duration;
            else Clip = null;
        }
        Array.Clear(_targets);
        foreach (var track in Clip?.Tracks ?? []) _targets[track.Parameter] = track.Curve.At(_time);
        float share = 1 - MathF.Exp(-seconds / SmoothingSeconds);
        for (int i = 0; i < _offsets.Length; i++)
        {
            _offsets[i] = float.Lerp(_offsets[i], _targets[i], share);
            values[i] += _offsets[i];
        }
    }
}
