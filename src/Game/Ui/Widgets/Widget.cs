namespace Kelvarin.Game;

/// <summary>The base class of screen elements that load assets and can be shown and hidden.</summary>
public partial class Widget : AssetNodeWidget
{
    /// <summary>True while this object and all its parents are active.</summary>
    public bool IsVisible => Object.IsActiveInTree;

    public virtual void Show() => Object.IsActive = true;
    public virtual void Hide() => Object.IsActive = false;
}
