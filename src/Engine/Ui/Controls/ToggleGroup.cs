using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A set of toggles of which at most one is on. Toggles refer to their group; it needn't be their ancestor.</summary>
public partial class ToggleGroup : Component
{
    readonly List<Toggle> _toggles = [];

    /// <summary>The members, without destroyed ones: a toggle that never woke gets no destroy hook and can't remove itself.</summary>
    List<Toggle> Toggles
    {
        get
        {
            _toggles.RemoveAll(static toggle => toggle.IsDestroyed);
            return _toggles;
        }
    }

    /// <summary>Whether a tap may switch off the active toggle. Code always may.</summary>
    [Stored] public bool AllowSwitchOff { get; set; }

    /// <summary>The toggle that is on, or null.</summary>
    public Toggle? Active => Toggles.Find(toggle => toggle.IsOn);

    public void SwitchAllOff(bool notify = true)
    {
        foreach (var toggle in Toggles.ToArray()) Switch(toggle, notify);
    }

    internal void Add(Toggle toggle)
    {
        _toggles.Add(toggle);
        if (toggle.IsOn) SwitchOthersOff(toggle, notify: true);
    }

    internal void Remove(Toggle toggle) => _toggles.Remove(toggle);

    internal void SwitchOthersOff(Toggle one, bool notify)
    {
        // Listeners may change the group.
        for (int i = Toggles.Count - 1; i >= 0; i--)
            if (i < _toggles.Count && _toggles[i] != one) Switch(_toggles[i], notify);
    }

    static void Switch(Toggle toggle, bool notify)
    {
        if (notify) toggle.IsOn = false;
        else toggle.SetWithoutNotify(false);
    }
}
