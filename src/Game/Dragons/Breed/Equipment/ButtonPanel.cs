namespace Kelvarin.Game;

/// <summary>The actions of the selected piece of equipment.</summary>
public sealed partial class ButtonPanel : Widget
{
    /// <summary>One bit for each button, in their order.</summary>
    [Flags]
    public enum ButtonType { Upgrade = 1, Equip = 2, Resolve = 4 }

    [Stored] Button[] _buttons = [];

    public void Init(EquipPanel panel)
    {
        _buttons[0].Clicked.Add(panel.OnUpgradeClick);
        _buttons[1].Clicked.Add(panel.OnEquipClick);
        _buttons[2].Clicked.Add(panel.OnResolveClick);
    }

    public void Show(ButtonType types, bool show)
    {
        for (int i = 0; i < _buttons.Length; i++)
            if (types.HasFlag((ButtonType)(1 << i))) _buttons[i].Object.IsActive = show;
    }

    public void RefreshEquipStatus(bool isEquiped)
    {
        var strings = BreedManager.Instance.StringCfgs;
        _buttons[1].SetText(isEquiped ? strings.Unwield : strings.Equip);
    }
}
