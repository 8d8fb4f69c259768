using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Sorts the transparent renderers on and below its object as one, so that nothing comes between an actor and its weapon. Inside, they
/// keep their own order. Groups can be nested.
/// </summary>
public sealed partial class SortingGroup : Component
{
    /// <summary>See <see cref="SortingLayers"/>.</summary>
    [Stored]
    public string SortingLayer
    {
        get;
        set => (field, Layer) = (value, SortingLayers.Named(value));
    } = "Default";

    [Stored] public int SortingOrder { get; set; }

    internal int Layer { get; private set; } = SortingLayers.Named("Default");

    /// <summary>The nearest enabled group on an object or above it.</summary>
    internal static SortingGroup? Around(SceneObject? at)
    {
        for (; at is not null; at = at.Parent)
            if (at.Get<SortingGroup>() is { IsRunning: true } group) return group;
        return null;
    }

    protected override void OnEnable() => World.Part<Cameras>().SortingGroups++;
    protected override void OnDisable() => World.Part<Cameras>().SortingGroups--;
}
