namespace Kelvarin.Game;

/// <summary>Where explanations go when there are <see cref="Count"/> of them.</summary>
public sealed partial class CountToParent
{
    [Stored] public int Count;
    [Stored] public RectTransform[] Parents = [];
}

/// <summary>Explains one of the phone's gauges or settings in up to three sentences, each with a picture.</summary>
public sealed partial class QuestionExplainPanel : Widget
{
    [Stored] Image _quesChImg, _quesEnImg;
    [Stored] Label _quesDescTxt;
    [Stored] Button _backCoverBtn;
    [Stored] CountToParent[] _explainParents = [];

    FreeUsedList<ExplainItem> _items = null!;

    public void Display(QuestionType type)
    {
        var question = Helper.getCfg<QuestionExplainCfgs>(AssetRoot)[type];
        _quesChImg.Sprite = question.QuesChIcon.LoadSprite(AssetRoot);
        _quesChImg.SetNativeSize();
        _quesEnImg.Sprite = question.QuesEnIcon.LoadSprite(AssetRoot);
        _quesDescTxt.Text = question.QuesDesc;
        _items.Recycle();
        var layout = Array.Find(_explainParents, layout => layout.Count == question.Explains.Length)!;
        foreach (var (i, explain) in question.Explains.Index()) _items.Alloc(layout.Parents[i].Object).Display(explain);
        Show();
    }

    public override void Hide()
    {
        base.Hide();
        _items.Recycle();
    }

    protected override void OnCreate()
    {
        _items = this.CreatePool<ExplainItem>();
        _backCoverBtn.Clicked.Add(Hide);
    }
}

/// <summary>One sentence of an explanation. A tap shows its picture.</summary>
public sealed partial class ExplainItem : Button
{
    [Stored] Label _explainTxt;

    public void Display(Explain explain)
    {
        _explainTxt.Text = explain.TxtExplain;
        Clicked.Clear();
        Clicked.Add(() => ImgExplainBox.Instance.Display(explain));
    }
}

/// <summary>The picture of an explanation, over everything else.</summary>
public sealed partial class ImgExplainBox : AssetRootWidget
{
    [Stored] Image _img;
    [Stored] Label _explainTxt;
    [Stored] Button _closeBtn;

    public static ImgExplainBox Instance => CanvasHelper.Popup<ImgExplainBox>();

    public void Display(Explain explain)
    {
        Object.MoveToFront();
        _img.Sprite = explain.ImgExplain.LoadSprite(this);
        _explainTxt.Text = explain.TxtExplain;
        Show();
    }

    protected override void OnCreate() => _closeBtn.Clicked.Add(Hide);
}
