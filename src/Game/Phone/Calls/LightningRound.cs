using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>The caller asks and the callee answers, for the whole quiz.</summary>
public enum RoleType { Questioner, Answerer }

/// <summary>
/// The quiz that breaks the ice between strangers on the phone: one picks a question, the other an answer, a few times. Whoever takes too
/// long gets a random choice. Nothing is scored.
/// </summary>
public sealed partial class LightningRound : Widget, IMessageListener, IKeyLayer
{
    [Stored] SceneObject _buttonsBg;
    [Stored] Button[] _chooseButtons = [];
    [Stored] Label _contentText;

    /// <summary>The time left to ask and the time left to answer; the same on both phones.</summary>
    [Stored] Image _rightTimerImg, _leftTimerImg;
    [Stored] CallingWithPlayerPanel _callingWithPlayerPanel;

    /// <summary>The questions that haven't been offered yet.</summary>
    readonly List<int> _ranQidList = [];
    readonly List<int> _currIdList = [];
    int _currQuestionId, _turnCount;
    RoleType _roleType;
    TextDialogItem? _leftTextItem, _rightTextItem;

    public ModuleEnum ModuleEnum => ModuleEnum.Phone;

    PhoneCfg PhoneCfg => Helper.getCfg<PhoneCfg>(AssetRoot);
    QAndACfgs QAndACfgs => Helper.getCfg<QAndACfgs>(AssetRoot);

    public void Display(RoleType role)
    {
        Show();
        _roleType = role;
        _ranQidList.Clear();
        BeginTurn();
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (!IsVisible) return;
        if (iUnPackable is NoticeAskQuestionP asked && QAndACfgs[asked.QuestionId] is { } question) OnAsked(question);
        else if (iUnPackable is NoticeAnswerP answered && QAndACfgs[_currQuestionId] is { } own) OnAnswered(own.Answers[answered.Choose]);
    }

    protected override void OnCreate()
    {
        foreach (var (i, button) in _chooseButtons.Index()) button.Clicked.Add(() => OnChoseButtonClick(i));
    }

    protected override void OnEnable() => _turnCount = 0;

    protected override void OnDisable()
    {
        ResetTimers();
        _leftTextItem = _rightTextItem = null;
    }

    void BeginTurn()
    {
        if (_roleType == RoleType.Questioner) Ask();
        else Await(PhoneCfg.PleseWaitAsk, _rightTimerImg);
    }

    void EndTurn()
    {
        if (++_turnCount >= PhoneCfg.LightningRoundTimes) Hide();
        else BeginTurn();
    }

    void Ask()
    {
        _currIdList.Clear();
        while (_currIdList.Count < _chooseButtons.Length)
        {
            // After the last question, those that aren't on a button come again.
            if (_ranQidList.Count == 0) _ranQidList.AddRange(Enumerable.Range(1, QAndACfgs.Length).Except(_currIdList));
            int drawn = World.Random.Next(_ranQidList.Count);
            _currIdList.Add(_ranQidList[drawn]);
            _ranQidList.RemoveAt(drawn);
        }
        LetChoose(PhoneCfg.PleseChose, [.. _currIdList.Select(id => QAndACfgs[id]!.Question)], _rightTimerImg);
    }

    void OnAsked(QAndACfg question)
    {
        _currQuestionId = question.Id;
        Say(ref _leftTextItem, question.Question);
        LetChoose(question.Question, question.Answers, _leftTimerImg);
    }

    void OnAnswered(string answer)
    {
        Say(ref _leftTextItem, answer);
        EndTurn();
    }

    void OnChoseButtonClick(int i)
    {
        ResetTimers();
        if (_roleType == RoleType.Questioner)
        {
            _currQuestionId = _currIdList[i];
            Player.Current.Phone.AskQuestionReq(_currQuestionId);
            Say(ref _rightTextItem, QAndACfgs[_currQuestionId]!.Question);
            Await(PhoneCfg.PleseWaitAnswer, _leftTimerImg);
        }
        else
        {
            Player.Current.Phone.AnswerQuestionReq(i);
            Say(ref _rightTextItem, QAndACfgs[_currQuestionId]!.Answers[i]);
            EndTurn();
        }
    }

    void LetChoose(string prompt, string[] choices, Image timer)
    {
        _contentText.Text = prompt;
        _buttonsBg.IsActive = true;
        foreach (var (i, button) in _chooseButtons.Index())
        {
            button.Object.IsActive = i < choices.Length;
            if (button.Object.IsActive) button.SetText(choices[i]);
        }
        _rightTextItem = AddTyping(_callingWithPlayerPanel.RightTextList);
        Count(timer).OnComplete(() => OnChoseButtonClick(World.Random.Next(Math.Min(choices.Length, _chooseButtons.Length))));
    }

    void Await(string prompt, Image timer)
    {
        _contentText.Text = prompt;
        _buttonsBg.IsActive = false;
        _leftTextItem = AddTyping(_callingWithPlayerPanel.LeftTextList);
        Count(timer);
    }

    Tween Count(Image timer)
    {
        ResetTimers();
        return timer.FillTo(1, PhoneCfg.LightningRoundInterval).Ease(Ease.Linear);
    }

    void ResetTimers()
    {
        foreach (var timer in (Image[])[_leftTimerImg, _rightTimerImg])
        {
            timer.KillTweens();
            timer.FillAmount = 0;
        }
    }

    TextDialogItem AddTyping(FreeUsedList<TextDialogItem> pool)
    {
        var bubble = pool.Alloc();
        bubble.DisplayAnimation();
        _callingWithPlayerPanel.Scroll.AddNewItem(bubble);
        bubble.Object.IsActive = true;
        return bubble;
    }

    void Say(ref TextDialogItem? bubble, string text)
    {
        bubble?.Display(text);
        bubble = null;
        _callingWithPlayerPanel.Scroll.Resize();
    }
}
