using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum KernelSize { Small, Medium, Large, VeryLarge }

/// <summary>Puts the whole picture out of focus, as behind a result or a pause menu.</summary>
public sealed partial class Blur : PostProcessEffect
{
    /// <summary>From 0 (sharp) to 1.</summary>
    [Stored] public float? Amount { get; set; }

    /// <summary>How soft the picture is at the full amount.</summary>
    [Stored] public KernelSize? KernelSize { get; set; }

    internal override void BlendInto(PostProcessValues values, ParameterBlend blend)
    {
        var below = values.Blur;
        values.Blur = new()
        {
            Amount = blend.Mix(below.Amount, Amount),
            KernelSize = KernelSize ?? below.KernelSize,
        };
    }
}

/// <summary>The blended parameters of <see cref="Blur"/>, and their defaults.</summary>
public readonly record struct BlurValues()
{
    public float Amount { get; init; }
    public KernelSize KernelSize { get; init; } = KernelSize.Medium;

    public bool IsOn => Amount > 0;

    internal BlurShape Shape => new(Math.Min(Amount, 1), (int)KernelSize + 1);

    /// <summary>Even the smallest blur has lost detail by its size, so it fades in over the sharp picture.</summary>
    internal float Mix => Math.Min(Amount * 4, 1);
}
