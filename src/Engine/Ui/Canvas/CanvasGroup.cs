using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Sets the alpha, interactability and raycast blocking of all its descendants.</summary>
public sealed partial class CanvasGroup : UiComponent
{
    [Stored] public float Alpha { get; set; } = 1;

    /// <summary>When false, descendant controls are disabled. Plain pointer events still reach their handlers.</summary>
    [Stored]
    public bool Interactable
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (!IsRunning) return;
            RefreshControls();
        }
    } = true;

    /// <summary>When false, pointers pass through all descendants.</summary>
    [Stored] public bool BlocksRaycasts { get; set; } = true;

    /// <summary>Ignores the groups on its ancestors.</summary>
    [Stored] public bool IgnoreParentGroups { get; set; }

    /// <summary>Whether no group on the object or its ancestors disables interaction.</summary>
    internal static bool Allows(SceneObject at)
    {
        for (var above = at; above is not null; above = above.Parent)
        {
            if (above.Rect?.Group is not { } group) continue;
            if (!group.Interactable) return false;
            if (group.IgnoreParentGroups) break;
        }
        return true;
    }

    protected override void OnEnable()
    {
        RectTransform.Group = this;
        if (!Interactable) RefreshControls();
    }

    protected override void OnDisable()
    {
        RectTransform.Group = null;
        if (!Interactable) RefreshControls();
    }

    void RefreshControls()
    {
        foreach (var control in Object.GetAllInChildren<Selectable>(onlyActive: true)) control.RefreshState();
    }
}
