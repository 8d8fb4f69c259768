using System.Globalization;
using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>A post in the friends circle. It is as high as its text needs.</summary>
public sealed partial class FriendsCircleItem : Component
{
    [Stored] PlayerHead _headIcon;
    [Stored] Label _desText, _timeText;
    [Stored] RectTransform _card;

    /// <summary>The height of a post without its text.</summary>
    [Stored] float _baseHeight;

    /// <summary>Free space below the last post, so that it can be scrolled clear of the send button.</summary>
    [Stored] float _endPadding;

    public void Display(FriendCircleInfo circleInfo, bool isLast)
    {
        _timeText.Text = TimerManager.GetDateTime(circleInfo.Time).ToString("MM/dd HH:mm", CultureInfo.InvariantCulture);
        RefreshPlayerBaseInfo(circleInfo.PlayerId);
        _desText.Text = circleInfo.Content;
        float textHeight = _desText.Layout.PreferredHeight(_desText.Object.Rect!.Size.X);
        SetHeight(_desText.Object.Rect!, textHeight);
        SetHeight(_card, _baseHeight + textHeight);
        SetHeight(Object.Rect!, _baseHeight + textHeight + (isLast ? _endPadding : 0));
    }

    public void RefreshPlayerBaseInfo(long playerId) => _headIcon.Display(playerId);

    static void SetHeight(RectTransform rect, float height) => rect.SizeDelta = rect.SizeDelta with { Y = height };
}
