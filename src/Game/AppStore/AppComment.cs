namespace Kelvarin.Game;

/// <summary>One rating.</summary>
public partial class AppComment : Widget, IRecyclable
{
    [Stored] public PlayerHead HeadImage;
    [Stored] public Label Score;

    /// <summary>The heart, liked or not.</summary>
    [Stored] public Image LikeBack, LikeFront;
    [Stored] public Label LikeNumber;
    [Stored] public Toggle LickToggle;
    [Stored] public Label CommentInfo, Date;

    Transform _parent = null!;
    int _likeNumberInt;

    public void Initialize(Transform parent)
    {
        _parent = parent;
        LickToggle.ValueChanged.Add(OnToggleValueChanged);
    }

    public void Refresh(long playerId, string comment, DateTime date, int score)
    {
        (CommentInfo.Text, Score.Text, Date.Text) = (comment, $"{score}分", $"{date}");
        LickToggle.SetWithoutNotify(false);
        _likeNumberInt = 0;
        ShowLikes();
        Refresh(playerId);
        Object.SetParent(_parent.Object);
        Object.IsActive = true;
    }

    public void Refresh(long playerId) => HeadImage.Display(playerId);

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
