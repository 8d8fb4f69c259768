namespace Kelvarin.Game;

/// <summary>A centred note between the lines of a conversation, on a pill as wide as its text.</summary>
public sealed partial class TextTipItem : Widget, INotifierEventListener
{
    [Stored] Image _pill;
    [Stored] Label _text;

    long _playerId;
    string _format = "";

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    public void Display(string content)
    {
        _playerId = 0;
        SetText(content);
    }

    /// <summary>Shows a note about a player, as soon as the player's name is known.</summary>
    /// <param name="format">The note, with {0} for the name.</param>
    public void DisplayAbout(long playerId, string format)
    {
        (_playerId, _format) = (playerId, format);
        RefreshName();
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (IsVisible && _playerId != 0 && e is PlayerInfoUpdateEvent update && update.PlayerId == _playerId) RefreshName();
    }

    void RefreshName()
    {
        string name = DynamicCaches.GetPlayerCache(_playerId).Name;
        SetText(name == "" ? "" : string.Format(_format, name));
    }

    void SetText(string content)
    {
        float padding = BubbleText.Inset(_text, _pill).X;
        float width = BubbleText.Measure(_text, content, padding).X;
        _pill.IsEnabled = content != "";
        Object.Rect!.Width = width + padding;
        _text.RectTransform.Width = width;
        _text.Text = content;
        Show();
    }
}
