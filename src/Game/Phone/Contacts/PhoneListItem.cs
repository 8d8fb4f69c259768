namespace Kelvarin.Game;

/// <summary>A row of the contacts or the call log: somebody with a head, a name and a number. Selecting it shows its call button.</summary>
public abstract partial class PhoneListItem : Toggle, IRecyclable
{
    /// <summary>Whom the row shows; 0 while it is unused.</summary>
    public long PlayerId { get; private set; }

    protected static PhoneManager Manager => PhoneManager.Current;

    protected abstract Button CallButton { get; }

    public void Initialize(ToggleGroup group)
    {
        Group = group;
        ValueChanged.Add(OnSelectStateChanged);
        CallButton.Clicked.Add(() => Manager.OnThePhonePanel.Call(PlayerId));
    }

    protected void Display(long playerId, PlayerHead head, Label number)
    {
        PlayerId = playerId;
        head.Display(playerId);
        number.Text = $"{playerId}";
        CallButton.Object.IsActive = IsOn;
    }

    /// <summary>A second tap doesn't deselect the row; a tap on another does.</summary>
    void OnSelectStateChanged(bool isOn) => CallButton.Object.IsActive = isOn;

    public void Recycle()
    {
        PlayerId = 0;
        IsOn = false;
        Object.IsActive = false;
        Object.SetParent(null);
    }

    public void Dispose() => Object.Destroy();
}
