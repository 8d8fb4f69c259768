using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Fades, locks or opens to pointers everything below it at once.</summary>
public sealed partial class CanvasGroup : UiComponent
{
    [Stored] public float Alpha { get; set; } = 1;

    /// <summary>Off: controls below are locked. Plain pointer events still reach their handlers.</summary>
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

    /// <summary>Off: pointers go through everything below.</summary>
    [Stored] public bool BlocksRaycasts { get; set; } = true;

    /// <summary>Groups above don't count for what is below this one.</summary>
    [Stored] public bool IgnoreParentGroups { get; set; }

    /// <summary>No group on the way up locks it.</summary>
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
