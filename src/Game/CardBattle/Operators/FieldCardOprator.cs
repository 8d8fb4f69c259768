namespace Kelvarin.Game;

/// <summary>Passes a tap on a board card to its position, and shows the card's details during a long press.</summary>
public sealed partial class FieldCardOprator : Operator, IPointerDown, IPointerUp, IPointerClick
{
    /// <summary>In seconds.</summary>
    [Stored] public float LongPressTime = 0.35f;

    readonly TimerValueRef _longPressKey = new();
    bool _showsDetails;

    FieldCardRenderer CardRenderer => field ??= Get<FieldCardRenderer>()!;

    public void OnPointerDown(PointerEvent e) => this.AddTimer(LongPressTime, () =>
    {
        // Reading a card is not a tap, which might pick it as a target.
        e.IsUsed = _showsDetails = true;
        Manager.BattleRenderer.ViewCard.Display(CardRenderer);
    }, valueRef: _longPressKey);

    public void OnPointerUp(PointerEvent e) => EndPress();

    public void OnPointerClick(PointerEvent e)
    {
        if (CanOperate) CardRenderer.Field?.OnClick();
    }

    /// <summary>A card that dies or attacks under the pointer gets no release.</summary>
    protected override void OnDisable() => EndPress();

    void EndPress()
    {
        _longPressKey.Stop();
        if (_showsDetails) CardBattleManager.Instance?.BattleRenderer.ViewCard.Live()?.Hide();
        _showsDetails = false;
    }
}
