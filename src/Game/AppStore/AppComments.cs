using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>What players think of an app, and the form for the player's own rating.</summary>
public partial class AppComments : Widget
{
    const float _commentFontSize = 36, _discommentFontSize = 32;

    [Stored] public ScrollView CommentScroll;
    [Stored] public Transform CommentParent;
    [Stored] public Label AppName, ScorText, Headcount;

    /// <summary>The star buttons, from one star to all.</summary>
    [Stored] public Button[] Stars = [];
    [Stored] public TextField CommentDesc;

    /// <summary>Its children are the caption and a mark that it can be used.</summary>
    [Stored, Child<Label>(0), Child<Transform>(1)] public Button CommentsWriteButton;
    [Stored] public Button CancelButton, SendButton;
    [Stored] public SceneObject CommentsWriteGo;

    FreeUsedList<AppComment> _freeUsedList = null!;
    Label _commentBtnText = null!;
    SceneObject _commentBtnReview = null!;

    /// <summary>0 until the player has chosen a rating.</summary>
    int _starChose;

    static string TextDraft => $"rating {Manager.LastSelected?.AppCfg?.Id}";
    static string StarDraft => $"stars {Manager.LastSelected?.AppCfg?.Id}";

    static AppStoreManager Manager => AppStoreManager.Instance!;
    static ApplicationSets Apps => Player.Current.AppSets;

    protected override void OnCreate()
    {
        _freeUsedList = new(this, CreatComment);
        _commentBtnText = CommentsWriteButton.GetChildComponent<Label>(0)!;
        _commentBtnReview = CommentsWriteButton.Object.Child(1);
        CommentsWriteButton.Clicked.Add(() => CommentsWriteGo.IsActive = true);
        CommentsWriteButton.Clicked.Add(CommentDesc.Select);
        CancelButton.Clicked.Add(OnCancelClick);
        SendButton.Clicked.Add(OnCommentSendClick);
        CommentDesc.KeepDraft(() => TextDraft);
        CommentDesc.EndEdit.Add(text => CommentDesc.SetWithoutNotify(text.SensitiveFilter()));
        for (int i = 0; i < Stars.Length; i++)
        {
            int star = i + 1;
            Stars[i].Clicked.Add(() =>
            {
                Player.Current.Drafts[StarDraft] = $"{star}";
                RefreshStar(star);
                CommentDesc.Select();
            });
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Refresh();
    }

    public override void Show()
    {
        base.Show();
        Manager.CommentsFrontGo.IsActive = true;
    }

    public override void Hide()
    {
        base.Hide();
        Manager.CommentsFrontGo.IsActive = CommentsWriteGo.IsActive = false;
    }

    public async void Refresh()
    {
        var refresh = this.BeginRefresh();
        CommentsWriteGo.IsActive = false;
        CommentDesc.RestoreDraft(TextDraft);
        RefreshStar(int.TryParse(Player.Current.Drafts[StarDraft], out int stars) ? stars : 0);
        _freeUsedList.Recycle();
        CommentScroll.VerticalNormalizedPosition = 1;
        if (Manager.LastSelected?.AppCfg is not { } app) return;
        AppName.Text = app.Name;
        (ScorText.Text, Headcount.Text) = ("", "");
        SetWriting(false, "");
        var info = await Manager.GetCommodityInfo((AppType)app.Id).While(refresh);
        ShowScore(info);
        var (found, own) = await Apps.GetSelfEvaluateInfo((AppType)app.Id).While(refresh);
        var texts = Manager.StrCfgs;
        SetWriting(found && own is null, !found ? texts.EvaluateNotInstall : own is null ? texts.EvaluateNormal : texts.EvaluateAgain);
        if (own is not null) AddComment(own);
        foreach (var rating in info.Evaluates)
            if (rating.PlayerId != Player.Current.PlayerId) AddComment(rating);
    }

    void ShowScore(AppCommodityInfo info)
    {
        ScorText.Text = info.Number == 0 ? $"{info.Star}" : $"{(double)info.Star / info.Number:F1}";
        Headcount.Text = $"{info.Number}{Manager.StrCfgs.Comments}";
    }

    void SetWriting(bool isOpen, string caption)
    {
        CommentsWriteButton.Interactable = _commentBtnReview.IsActive = isOpen;
        (_commentBtnText.Text, _commentBtnText.FontSize) = (caption, isOpen ? _commentFontSize : _discommentFontSize);
    }

    public AppComment CreatComment()
    {
        var comment = this.Instantiate<AppComment>(CommentParent.Object);
        comment.Initialize(CommentParent);
        return comment;
    }

    public void AddComment(EvaluateInfo info) =>
        _freeUsedList.Alloc().Refresh(info.PlayerId, info.Describe, TimerManager.GetDateTime(info.Time), info.Star);

    /// <summary>The player's own rating is listed first.</summary>
    public void AddComment(SelfEvaluateInfo info)
    {
        var comment = _freeUsedList.Alloc();
        comment.Refresh(Player.Current.PlayerId, info.Describe, TimerManager.GetDateTime(info.Time), info.Star);
        comment.Object.MoveToBack();
    }

    public void RefreshStar(int choseIndex)
    {
        _starChose = choseIndex;
        var sprites = Manager.AppStoreCfg.StarSprites;
        for (int i = 0; i < Stars.Length; i++) Stars[i].Get<Image>()!.Sprite = sprites[i < choseIndex ? 1 : 0].LoadSprite(AssetRoot);
    }

    public void OnCancelClick()
    {
        CommentsWriteGo.IsActive = false;
        Clear();
    }

    public void Clear()
    {
        CommentDesc.Text = Player.Current.Drafts[StarDraft] = "";
        RefreshStar(0);
    }

    public void OnCommentSendClick()
    {
        var texts = Manager.StrCfgs;
        string text = CommentDesc.Text.SensitiveFilter();
        if (text.Trim() == "" || _starChose == 0)
        {
            SimpleMsgBox.Instance.DisplayCaution(texts.CommentFailedReasonNull);
            return;
        }
        SetWriting(false, texts.EvaluateAgain);
        CommentsWriteGo.IsActive = false;
        var type = (AppType)Manager.LastSelected!.AppCfg!.Id;
        int gold = Manager.AppStoreCfg.CommentGoldRwd;
        var own = Apps.EvaluateReq(type, _starChose, text, gold);
        ShowScore(Manager.ModifyCommodityInfo(type, _starChose));
        AddComment(own);
        SimpleMsgBox.Instance.DisplayRwd(MsgBoxRwdType.GoldRwd, gold);
        Clear();
    }
}
