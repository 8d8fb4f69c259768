namespace Script.UI.BabelTowers;

/// <summary>Something that the action key uses while the player touches it.</summary>
public interface IKeyTarget
{
    /// <summary>Shows or hides the sign that the key would use it now.</summary>
    void ShowOffer(bool isShown);

    void Use();
}

/// <summary>The props and chests that the player touches. The one touched last owns the action key.</summary>
public sealed class TouchedTargets
{
    readonly List<IKeyTarget> _targets = [];

    /// <summary>Null while the key shoots.</summary>
    public IKeyTarget? KeyOwner { get; private set; }

    public void Add(IKeyTarget target)
    {
        _targets.Remove(target);
        _targets.Add(target);
        Refresh();
    }

    public void Remove(IKeyTarget target)
    {
        _targets.Remove(target);
        Refresh();
    }

    public void Clear()
    {
        _targets.Clear();
        Refresh();
    }

    void Refresh()
    {
        var owner = _targets.Count > 0 ? _targets[^1] : null;
        if (owner == KeyOwner) return;
        KeyOwner?.ShowOffer(false);
        KeyOwner = owner;
        owner?.ShowOffer(true);
        JoyStick.Instance?.Key.ActiveStateChanged(owner is not null);
    }
}
