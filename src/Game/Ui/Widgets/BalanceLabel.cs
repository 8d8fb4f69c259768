namespace Kelvarin.Game;

public enum BalanceKind { Gold, Diamond, Stamina }

/// <summary>Keeps one of the player's balances in a label, for scenes that have no system bar.</summary>
public sealed partial class BalanceLabel : Component, INotifierEventListener
{
    [Stored] BalanceKind _kind;
    [Stored] Label _label;

    public NotifierEventType AttentionEvents =>
        NotifierEventType.UpdateGold | NotifierEventType.UpdateDiamond | NotifierEventType.UpdateStamina;

    public void DispatchEvent(NotifierEvent e) => Refresh();

    protected override void OnEnable() => Refresh();

    void Refresh()
    {
        if (Player.Instance is not { } player) return;
        int value = _kind switch { BalanceKind.Gold => player.Gold, BalanceKind.Diamond => player.Diamond, _ => player.Stamina };
        _label.Text = $"{value}";
    }
}
