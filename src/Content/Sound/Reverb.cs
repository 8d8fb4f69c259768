namespace Kelvarin.Content;

/// <summary>A warm room reverb: a feedback network of eight damped delay lines.</summary>
sealed class Reverb
{
    /// <summary>The length of the reverb's tail, in frames.</summary>
    public const int Memory = 4 * ScoreRenderer.Rate;

    const double Seconds = 2.2;

    /// <summary>The share of high frequencies left after each pass through a delay line.</summary>
    const float Soft = 0.62f;

    static readonly int[] Ways = [1423, 1667, 1933, 2213, 2503, 2879, 3191, 3607], Blurs = [229, 349, 557];

    readonly float[][] _lines = [.. Ways.Select(way => new float[way])];
    readonly float[][][] _blurs = [.. Enumerable.Range(0, 2).Select(side => Blurs.Select(blur => new float[blur + side * 31]).ToArray())];
    readonly float[] _keep = [.. Ways.Select(way => (float)Math.Pow(0.001, way / (Seconds * ScoreRenderer.Rate)))];
    readonly float[] _dull = new float[Ways.Length], _heard = new float[Ways.Length];
    readonly int[] _at = new int[Ways.Length], _blurAt = new int[2 * Blurs.Length];

    /// <summary>Adds the reverb to <paramref name="into"/>; with null it only primes the delay lines.</summary>
    public void Add(float[][] from, float[][]? into, int begin, float amount)
    {
        for (int i = begin; i < from[0].Length; i++)
        {
            float left = Blur(from[0][i], 0), right = Blur(from[1][i], 1), sum = 0;
            for (int line = 0; line < _lines.Length; line++)
            {
                _dull[line] += (_lines[line][_at[line]] - _dull[line]) * Soft;
                sum += _heard[line] = _dull[line] * _keep[line];
            }
            for (int line = 0; line < _lines.Length; line++)
            {
                _lines[line][_at[line]] = (line % 2 == 0 ? left : right) + _heard[line] - sum * 2 / _lines.Length;
                if (++_at[line] == _lines[line].Length) _at[line] = 0;
            }
            if (into is null) continue;
            into[0][i] += amount * (_heard[0] - _heard[2] + _heard[4] - _heard[6] + 0.3f * (_heard[1] + _heard[5]));
            into[1][i] += amount * (_heard[1] - _heard[3] + _heard[5] - _heard[7] + 0.3f * (_heard[2] + _heard[6]));
        }
    }

    /// <summary>Diffuses a click over some hundredths of a second, without colouring it.</summary>
    float Blur(float sample, int side)
    {
        for (int i = 0; i < Blurs.Length; i++)
        {
            float[] line = _blurs[side][i];
            ref int at = ref _blurAt[side * Blurs.Length + i];
            float old = line[at], into = sample + old * 0.6f;
            line[at] = into;
            sample = old - into * 0.6f;
            if (++at == line.Length) at = 0;
        }
        return sample;
    }
}
