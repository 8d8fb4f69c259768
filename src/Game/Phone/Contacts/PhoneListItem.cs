namespace Kelvarin.Game;

/// <summary>A row of the contacts or the call log: somebody with a head, a name and a number. Selecting it shows its call button.</summary>
public abstract partial class PhoneListItem : Toggle, INotifierEventListener, IRecyclable
{
    /// <summary>Whom the row shows; 0 while it is unused.</summary>
    public long PlayerId { get; private set; }

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    protected static PhoneManager Manager => PhoneManager.Current;

    protected abstract Button CallButton { get; }

    public void Initialize(ToggleGroup group)
    {
        Group = group;
        ValueChanged.Add(OnSelectStateChanged);
        CallButton.Clicked.Add(() => Manager.OnThePhonePanel.Call(PlayerId));
    }

    protected void Display(long playerId, Image head, Image frame, Label playerName, Label number)
    {
        PlayerId = playerId;
        var player = DynamicCaches.GetPlayerCache(playerId);
        (head.Sprite, frame.Sprite) = (Manager.GetHeadSprite(player.Head), Manager.GetFrameSprite(player.Frame));
        (playerName.Text, number.Text) = (player.Name, $"{playerId}");
        CallButton.Object.IsActive = IsOn;
    }

    /// <summary>Shows the row again after its player has changed.</summary>
    protected abstract void Redisplay();

    /// <summary>A second tap doesn't deselect the row; a tap on another does.</summary>
    void OnSelectStateChanged(bool isOn) => CallButton.Object.IsActive = isOn;

    public void DispatchEvent(NotifierEvent e)
    {
        if (PlayerId != 0 && e is PlayerInfoUpdateEvent update && update.PlayerId == PlayerId) Redisplay();
    }

    public void Recycle()
    {
        PlayerId = 0;
        IsOn = false;
        Object.IsActive = false;
        Object.SetParent(null);
    }

    public void Dispose() => Object.Destroy();
}
