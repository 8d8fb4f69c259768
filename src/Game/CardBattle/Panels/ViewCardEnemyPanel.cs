namespace Kelvarin.Game;

/// <summary>Reveals the card that the opponent is playing.</summary>
public sealed partial class ViewCardEnemyPanel : Widget
{
    [Stored] ExhibitCardRenderer _carditem;

    readonly TimerValueRef _hideTimer = new();

    /// <param name="showtime">In seconds.</param>
    public void Display(int skinId, float showtime)
    {
        Show();
        _carditem.Display(skinId, null, true);
        this.AddTimer(showtime, Hide, valueRef: _hideTimer);
    }
}
