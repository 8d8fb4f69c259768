using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>An item template of a list, identified by its object's name.</summary>
public sealed partial class ListTemplate
{
    [Stored] public SceneObject? Template { get; set; }

    /// <summary>The spacing after each item.</summary>
    [Stored] public float Padding { get; set; }

    /// <summary>The number of items created in advance, so that the first scroll doesn't stutter.</summary>
    [Stored] public int InitCreateCount { get; set; }

    [Stored] public float StartPosOffset { get; set; }
}

/// <summary>Tuning values of a list. Distances are measured beyond the edges of the view.</summary>
public sealed record ListSettings
{
    /// <summary>Items this far out are recycled. It must exceed <see cref="NewItemDistance"/>, or items would flicker in and out.</summary>
    public float RecycleDistance { get; init; } = 300;

    /// <summary>Items are created when they come this close.</summary>
    public float NewItemDistance { get; init; } = 200;

    /// <summary>The list snaps only below this speed, in units per second.</summary>
    public float SnapSpeedThreshold { get; init; } = 600;
}
