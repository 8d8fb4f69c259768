using System.Numerics;

namespace Kelvarin.Engine;

public enum BlurType
{
    /// <summary>Five texture reads a pass.</summary>
    Standard,

    /// <summary>Nine reads: a wider and softer bell for the same number of passes.</summary>
    WideGaussian,
}

/// <param name="Size">1 spreads light over about a hundredth of the picture's height in the first iteration.</param>
/// <param name="Threshold">Keeps only what is brighter; 0 keeps everything.</param>
/// <param name="Knee">The width of the soft transition around the threshold.</param>
readonly record struct BlurShape(float Size, int Iterations, BlurType Type = BlurType.Standard, float Threshold = 0, float Knee = 0);

/// <summary>Blurs a picture at a quarter of its size or less. The result looks the same in a window of any size.</summary>
sealed class BlurPasses
{
    const int MostIterations = 6;

    /// <summary>The height for which the distances between the reads are made, and the greatest at which they leave no gaps.</summary>
    const float DesignHeight = 240, MostHeight = 360;

    readonly Material _shrink = new("shrink", "post_shrink");

    /// <summary>One for each pass, because their values are only read when the frame is played.</summary>
    readonly List<Material> _passes = [];

    /// <summary>The result is valid for this frame.</summary>
    public RenderTexture Draw(DrawQueue queue, RenderTexture source, in BlurShape shape)
    {
        var picture = queue.Temporary(source.Width / 4, source.Height / 4);
        _shrink.Set("_Threshold", new Vector4(shape.Threshold, shape.Knee, 0, 0));
        queue.Blit(source, picture, _shrink);
        while (picture.Height > MostHeight)
        {
            var smaller = queue.Temporary(picture.Width / 2, picture.Height / 2);
            queue.Blit(picture, smaller);
            picture = smaller;
        }

        var between = queue.Temporary(picture.Width, picture.Height);
        for (int i = 0; i < Math.Clamp(shape.Iterations, 1, MostIterations); i++)
        {
            float step = shape.Size * (1 + i) / DesignHeight;
            queue.Blit(picture, between, Pass(i * 2, new(step * picture.Height / picture.Width, 0), shape.Type));
            queue.Blit(between, picture, Pass(i * 2 + 1, new(0, step), shape.Type));
        }
        return picture;
    }

    Material Pass(int index, Vector2 step, BlurType type)
    {
        if (index == _passes.Count) _passes.Add(new("blur", "post_blur"));
        var pass = _passes[index];
        pass.Set("_Step", new Vector4(step, 0, 0));
        pass.Set("_Wide", type == BlurType.WideGaussian ? 1 : 0);
        return pass;
    }
}
