using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>What a list makes its items from. It is asked for by the object's name.</summary>
public sealed partial class ListTemplate
{
    [Stored] public SceneObject? Template { get; set; }

    /// <summary>Free room after each item.</summary>
    [Stored] public float Padding { get; set; }

    /// <summary>So many are made in advance, so that the first scrolling needn't wait for them.</summary>
    [Stored] public int InitCreateCount { get; set; }

    [Stored] public float StartPosOffset { get; set; }
}

/// <summary>How a list behaves; distances are beyond the edges of the view.</summary>
public sealed record ListSettings
{
    /// <summary>Items this far out are taken back. Larger than <see cref="NewItemDistance"/>, or they would come and go.</summary>
    public float RecycleDistance { get; init; } = 300;

    /// <summary>Items are made when they come this close.</summary>
    public float NewItemDistance { get; init; } = 200;

    /// <summary>A faster list doesn't snap yet, in units a second.</summary>
    public float SnapSpeedThreshold { get; init; } = 600;
}
