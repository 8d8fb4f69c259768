using System.Globalization;

namespace Kelvarin.Game;

/// <summary>One rating. Unknown names and avatars appear once the server has sent them.</summary>
public partial class AppComment : Widget, IRecyclable, INotifierEventListener
{
    static readonly CultureInfo _chinese = new("zh-CN");

    [Stored] public Label Name, Score;
    [Stored] public Image HeadImage, FrameImg;

    /// <summary>The heart, liked or not.</summary>
    [Stored] public Image LikeBack, LikeFront;
    [Stored] public Label LikeNumber;
    [Stored] public Toggle LickToggle;
    [Stored] public Label CommentInfo, Date;

    Transform _parent = null!;
    long _playerId;
    int _likeNumberInt;

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    public void Initialize(Transform parent)
    {
        _parent = parent;
        LickToggle.ValueChanged.Add(OnToggleValueChanged);
    }

    public void Refresh(long playerId, string comment, DateTime date, int score)
    {
        (CommentInfo.Text, Score.Text, Date.Text) = (comment, $"{score}分", date.ToString(_chinese));
        LickToggle.SetWithoutNotify(false);
        _likeNumberInt = 0;
        ShowLikes();
        Refresh(playerId);
        Object.IsActive = true;
        Object.SetParent(_parent.Object);
    }

    public void Refresh(long playerId)
    {
        _playerId = playerId;
        var player = DynamicCaches.GetPlayerCache(playerId);
        var store = AppStoreManager.Instance!;
        (Name.Text, HeadImage.Sprite, FrameImg.Sprite) =
            (player.Name, store.GetHeadSprite(player.Head), store.GetHeadFrameSprite(player.Frame));
    }

    public void RefreshBaseInfo(string headIcon, string playerName) =>
        (Name.Text, HeadImage.Sprite) = (playerName, headIcon.LoadSprite(AssetRoot));

    public void DispatchEvent(NotifierEvent e)
    {
        if (e is PlayerInfoUpdateEvent update && update.PlayerId == _playerId && Object.IsActiveInTree) Refresh(_playerId);
    }

    public void OnToggleValueChanged(bool isOn)
    {
        _likeNumberInt += isOn ? 1 : -1;
        ShowLikes();
    }

    void ShowLikes()
    {
        (LikeFront.Object.IsActive, LikeBack.Object.IsActive) = (LickToggle.IsOn, !LickToggle.IsOn);
        LikeNumber.Text = $"{_likeNumberInt}";
    }

    public void Recycle() => Object.IsActive = false;
    public void Dispose() => Object.Destroy();
}
