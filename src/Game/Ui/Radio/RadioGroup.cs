namespace Kelvarin.Game;

/// <summary>An item of a radio group. Selecting the selected item again deselects and reselects it.</summary>
public interface IRadioItemable
{
    void OnSelected();
    void OnUnSelected();
}

public interface IRadioGroupable
{
    void NotifySelected(IRadioItemable item);
}

/// <summary>Tracks the selected item, and deselects it when another is selected.</summary>
public partial class RadioGroup : Widget, IRadioGroupable
{
    public IRadioItemable? LastSelected { get; protected set; }

    public virtual void NotifySelected(IRadioItemable item)
    {
        LastSelected?.OnUnSelected();
        item.OnSelected();
        LastSelected = item;
    }

    /// <summary>Tells the selected item that it is deselected.</summary>
    public virtual void Clear() => LastSelected?.OnUnSelected();
}

/// <summary>A radio item that is selected by a tap; its group is the nearest one above it.</summary>
public partial class SelectableRadioItem : Selectable, IRadioItemable, IPointerClick
{
    RadioGroup? _group;

    public RadioGroup? Group => _group.Live() ?? (_group = Object.GetInParents<RadioGroup>());

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (IsInteractable) Group?.NotifySelected(this);
    }

    public virtual void OnSelected() { }
    public virtual void OnUnSelected() { }
}

/// <summary>A radio item that is visible only while it is selected.</summary>
public partial class MutexShowItem : Widget, IRadioItemable
{
    public RadioGroup? Group { get; private set; }

    protected override void OnWake()
    {
        base.OnWake();
        Group = Get<RadioGroup>();
    }

    public void OnSelected() => Show();
    public void OnUnSelected() => Hide();
}
