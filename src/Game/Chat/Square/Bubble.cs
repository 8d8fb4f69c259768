namespace Kelvarin.Game.Square;

public enum BubbleInfoType { Null, Data }

/// <summary>Crosses the square from right to left. It carries a barrage, or is empty and can be shot and written on.</summary>
[StoredName("SquareBubble")]
public sealed partial class Bubble : Component, IRecyclable
{
    /// <summary>The name of the draft. Whichever bubble is hit next takes it over.</summary>
    const string Draft = "barrage";

    const float ScaleSeconds = 0.1f, FetchSeconds = 1, ReturnSeconds = 0.1f;

    static readonly Color EmptyColor = Color.Black.WithAlpha(0.2f);

    [Stored] public Button SureBt;
    [Stored] public SceneObject InputGo;
    [Stored] public Label DesText;

    /// <summary>Canvas units per second.</summary>
    [Stored] public float Speed;

    /// <summary>The scale while empty, and while carrying a barrage.</summary>
    [Stored] public float ScaleValue = 1, ScaleValueSpecial = 1;
    [Stored] Button _cancelBtn;
    [Stored] TextField _input;
    [Stored] Image _background, _image;

    /// <summary>Shown on an empty bubble, whose own pictures are only a shadow.</summary>
    [Stored] SceneObject _emptyMark;

    ChatSocial _square = null!;
    Tween _crossing, _trip;
    Vector2 _hitPoint;
    bool _isHeld;

    public BubbleType Shape { get; private set; }
    public BubbleInfoType InfoType { get; private set; }

    /// <summary>The y of its crossing.</summary>
    public float Lane { get; private set; }
    public float X => Rect.AnchoredPosition.X;
    public float Width => Rect.SizeDelta.X;

    RectTransform Rect => Object.Rect!;

    public void Initialize(ChatSocial chatSocial, BubbleType bubbleType)
    {
        (_square, Shape) = (chatSocial, bubbleType);
        SureBt.Clicked.Add(Confirm);
        _cancelBtn.Clicked.Add(Cancel);
        _input.CharacterLimit = ChatLimits.Barrage;
        _input.KeepDraft(() => Draft);
        _input.ValueChanged.Add(text => DesText.Text = text);
        _input.EndEdit.Add(text => _input.SetWithoutNotify(DesText.Text = text.SensitiveFilter()));
    }

    /// <summary>Places the bubble and starts its crossing.</summary>
    public void RefreshAnchorPos(float x, float y)
    {
        (Rect.AnchoredPosition, Lane) = (new(x, y), y);
        Cross();
    }

    public void Display(string content, BubbleInfoType type)
    {
        InfoType = type;
        Object.IsActive = true;
        Object.SiblingIndex = 0;
        DesText.Text = content;
        Paint(type);
        Rect.ScaleTo(type == BubbleInfoType.Data ? ScaleValueSpecial : ScaleValue, ScaleSeconds);
    }

    public bool Covers(Vector2 screenPoint) => Rect.ContainsScreenPoint(screenPoint);

    /// <summary>Fetches the bubble to the middle of the screen, where the player writes on it.</summary>
    public void OnHit()
    {
        Object.SiblingIndex = Object.Parent!.Children.Count - 1;
        _crossing.Kill();
        _trip.Kill();
        (_hitPoint, _isHeld) = (new(X, Lane), true);
        Rect.ScaleTo(ScaleValueSpecial, ScaleSeconds);
        _trip = Rect.MoveTo(new(CanvasHelper.ScreenWidth / 2, 0), FetchSeconds).Ease(Ease.OutQuint).OnComplete(OpenInput);
    }

    /// <summary>Sends the bubble back empty. The shot isn't spent, and the next bubble shows what was written.</summary>
    public void Leave()
    {
        Release();
        Display("", BubbleInfoType.Null);
    }

    public void Recycle()
    {
        Object.IsActive = false;
        Rect.KillTweens();
        Rect.LocalScale = Vector3.One;
    }

    public void Dispose() => Object.Destroy();

    protected override void OnEnable() => _crossing.Play();

    protected override void OnDisable() => _crossing.Pause();

    void Cross()
    {
        _crossing = Rect.MoveXTo(-Width, (Width + X) / Speed).Ease(Ease.Linear).OnComplete(() => _square.OnMoveStepEnd(this));
        if (!_square.IsVisible) _crossing.Pause();
    }

    void OpenInput()
    {
        Rect.ScaleTo(ScaleValue, ScaleSeconds);
        Paint(BubbleInfoType.Data);
        InputGo.IsActive = true;
        _input.RestoreDraft(Draft);
        DesText.Text = _input.Text;
        _input.Select();
    }

    void Cancel()
    {
        _input.Text = "";
        Leave();
    }

    void Confirm()
    {
        string text = VisibleText.Of(_input.Text).SensitiveFilter();
        if (text == "" || !_isHeld) return;
        Player.Current.Chat.LaunchBarrageReq(new((int)Shape, text));
        _input.Text = "";
        Release();
        Display(text, BubbleInfoType.Data);
        _square.GenEmptyBubble();
    }

    void Release()
    {
        _isHeld = InputGo.IsActive = false;
        _input.SetWithoutNotify("");
        _trip.Kill();
        var place = _square.FindReturnPlace(this, _hitPoint);
        Lane = place.Y;
        _trip = Rect.MoveTo(place, ReturnSeconds).OnComplete(Cross);
        _square.EndWriting();
    }

    void Paint(BubbleInfoType look)
    {
        _background.Color = _image.Color = look == BubbleInfoType.Data ? Color.White : EmptyColor;
        _emptyMark.IsActive = look == BubbleInfoType.Null;
    }
}
