namespace Kelvarin.Game;

/// <summary>The help page of the chat app: sheets on what to do next, explanations, and the album of all cards.</summary>
public sealed partial class IllustratedStrategyPanel : ChatFrame
{
    /// <summary>How far a pressed button sinks.</summary>
    const float PressDepth = 5;

    /// <summary>One for each <see cref="StrategyType"/>.</summary>
    [Stored] Button[] _strategyBtns = [];

    /// <summary>One for each <see cref="QuestionType"/>.</summary>
    [Stored] EventTrigger[] _questionBtns = [];
    [Stored] Button _illustratedBtn;
    [Stored] SceneObject _childWidgetParent;

    Widget? _lastShowWidget;

    protected override string Title => StrCfg.IllustratedStgTitle;

    StrategyPanel Strategies => field ??= this.Instantiate<StrategyPanel>(_childWidgetParent);
    QuestionExplainPanel Explanations => field ??= this.Instantiate<QuestionExplainPanel>(_childWidgetParent);
    CardIllustratedPanel Album => field ??= this.Instantiate<CardIllustratedPanel>(_childWidgetParent);

    /// <summary>For a line of the album that needs more explanation.</summary>
    public void OnIllustratedCheckClick()
    {
        Album.Hide();
        Explain(QuestionType.Growth);
    }

    protected override void OnCreate()
    {
        foreach (var (i, button) in _strategyBtns.Index()) button.Clicked.Add(() => OnStrategyClick((StrategyType)i));
        foreach (var (i, button) in _questionBtns.Index())
        {
            button.On(PointerEventKind.Down).Add(_ => Press(button, -PressDepth));
            button.On(PointerEventKind.Up).Add(e =>
            {
                Press(button, PressDepth);
                if (e.IsTapOn(button.Object)) Explain((QuestionType)i);
            });
        }
        _illustratedBtn.Clicked.Add(() =>
        {
            _lastShowWidget = Album;
            Album.Show();
        });
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Manager.TitleArea.AddBackCallback(GoBack);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _lastShowWidget.Live()?.Hide();
        Manager.TitleArea.AddBackCallback(FrameStack.Backrack);
    }

    void OnStrategyClick(StrategyType type)
    {
        _lastShowWidget = Strategies;
        Strategies.Display(type);
    }

    void Explain(QuestionType type)
    {
        _lastShowWidget = Explanations;
        Explanations.Display(type);
    }

    /// <summary>Leaves the open sheet first.</summary>
    void GoBack()
    {
        if (_lastShowWidget.Live() is { IsVisible: true } sheet) sheet.Hide();
        else FrameStack.Backrack();
    }

    static void Press(EventTrigger button, float distance) => button.Object.Rect!.AnchoredPosition += new Vector2(0, distance);
}
