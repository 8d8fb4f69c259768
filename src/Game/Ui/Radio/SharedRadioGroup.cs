namespace Kelvarin.Game;

public interface ISharedRadioGroup
{
    void NotifySelected(SharedSelectableRadioItem item);
}

/// <summary>A radio group that reports selection changes to listeners instead of to its items.</summary>
public abstract partial class SharedRadioGroup<T> : Widget, ISharedRadioGroup where T : SharedSelectableRadioItem
{
    T? _lastSelected;

    public T? LastSelected
    {
        get => _lastSelected.Live();
        protected set => _lastSelected = value;
    }

    public Action<T>? OnSelected { get; set; }
    public Action<T>? OnUnSelected { get; set; }

    public virtual void NotifySelected(T item)
    {
        if (LastSelected is { } last) OnUnSelected?.Invoke(last);
        OnSelected?.Invoke(item);
        LastSelected = item;
    }

    void ISharedRadioGroup.NotifySelected(SharedSelectableRadioItem item) => NotifySelected((T)item);
}

/// <summary>A radio item that is selected by a tap.</summary>
public partial class SharedSelectableRadioItem : Selectable, IAssetNode, IPointerClick
{
    IAssetRoot? _root;
    ISharedRadioGroup? _group;

    public IAssetRoot AssetRoot => _root ??= AssetManager.GetRootWindow(Transform);

    public ISharedRadioGroup? Group => _group ??= Object.GetInParents<ISharedRadioGroup>();

    public void OnPointerClick(PointerEvent e)
    {
        if (IsInteractable) Group?.NotifySelected(this);
    }
}
