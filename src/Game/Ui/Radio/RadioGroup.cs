namespace Kelvarin.Game;

/// <summary>One of several choices. Choosing the chosen one again leaves it and takes it anew.</summary>
public interface IRadioItemable
{
    void OnSelected();
    void OnUnSelected();
}

public interface IRadioGroupable
{
    void NotifySelected(IRadioItemable item);
}

/// <summary>Remembers the last choice and tells it when another one is made.</summary>
public partial class RadioGroup : Widget, IRadioGroupable
{
    public IRadioItemable? LastSelected { get; protected set; }

    public virtual void NotifySelected(IRadioItemable item)
    {
        LastSelected?.OnUnSelected();
        item.OnSelected();
        LastSelected = item;
    }

    /// <summary>Tells the last choice that it is none any more.</summary>
    public virtual void Clear() => LastSelected?.OnUnSelected();
}

/// <summary>Is chosen when it is pressed, in the nearest group above.</summary>
public partial class SelectableRadioItem : Selectable, IRadioItemable
{
    RadioGroup? _group;

    public RadioGroup? Group => _group.Live() ?? (_group = Object.GetInParents<RadioGroup>());

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (IsInteractable) Group?.NotifySelected(this);
    }

    public virtual void OnSelected() { }
    public virtual void OnUnSelected() { }
}

/// <summary>Seen only while it is the chosen one.</summary>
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
