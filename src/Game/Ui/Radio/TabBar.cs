namespace Kelvarin.Game;

/// <summary>A tab with its page.</summary>
public partial class TabItem : SharedSelectableRadioItem
{
    [Stored] public Widget Widget;

    /// <summary>Whether this tab is selected when the bar opens.</summary>
    [Stored] public bool IsDefaultOn;
}

/// <summary>Shows the selected tab's page. Each direct child is a tab.</summary>
public partial class TabBar : SharedRadioGroup<TabItem>
{
    /// <summary>Whether the bar returns to the default tab each time it is shown.</summary>
    [Stored] public bool IsAutoRefreshDefault;

    [Stored] public bool UnSelectWhenHide;

    public override void NotifySelected(TabItem item)
    {
        LastSelected?.Widget.Live()?.Hide();
        item.Widget.Show();
        base.NotifySelected(item);
    }

    public void RefreshDefault()
    {
        foreach (var child in Object.Children)
        {
            if (child.Get<TabItem>() is not { IsDefaultOn: true } tab) continue;
            NotifySelected(tab);
            return;
        }
    }

    /// <summary>Clears the selection without hiding the current page.</summary>
    public void Clear()
    {
        if (LastSelected is { } last) OnUnSelected?.Invoke(last);
        LastSelected = null;
    }

    protected override void OnEnable()
    {
        if (IsAutoRefreshDefault) RefreshDefault();
        else if (LastSelected?.Widget.Live() is { IsVisible: false } page) page.Show();
    }

    protected override void OnDisable()
    {
        if (LastSelected?.Widget.Live() is { IsVisible: true } page) page.Hide();
        if (UnSelectWhenHide) LastSelected = null;
    }
}
