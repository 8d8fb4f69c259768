using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Toggles of which at most one is on. They name it; it needn't be above them.</summary>
public partial class ToggleGroup : Component
{
    readonly List<Toggle> _toggles = [];

    /// <summary>Those that were never shown don't hear of their end, and can't leave by themselves.</summary>
    List<Toggle> Toggles
    {
        get
        {
            _toggles.RemoveAll(static toggle => toggle.IsDestroyed);
            return _toggles;
        }
    }

    /// <summary>A tap may switch the last one off. Code always may.</summary>
    [Stored] public bool AllowSwitchOff { get; set; }

    /// <summary>The one that is on, if any.</summary>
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
