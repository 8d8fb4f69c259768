using NetMsg.Gate;

namespace Script.UI.Login.Register;

/// <summary>
/// The questions for a new player, one per page. Entering elements fade in and grow; leaving ones follow their paths two seconds later,
/// once they are out of sight.
/// </summary>
public partial class CreateRoleChose : MutexShowItem, IMessageListener
{
    public enum ChoseState { Sex, Partner, Dream, Name, Question, End }

    /// <summary>A page with its entry animations and exit paths.</summary>
    readonly record struct Page(SceneObject Root, List<TweenAnimation> Animations, List<TweenPath> Paths);

    const float _fadeTime = 2, _leaveTime = 0.4f, _pathDelay = 2, _titleDelay = 1.5f;

    [Stored] public Button RandomBt, SureBt;

    /// <summary>Every button that answers a question and leads on.</summary>
    [Stored] public Button[] ChangeStateBts = [];
    [Stored] public TextField NameInput;

    /// <summary>The pages, in the order of <see cref="ChoseState"/>.</summary>
    [Stored] public SceneObject SexBG, PartnerBG, DreamBG, NameBG, RandomNameBG, HintBg;
    [Stored] public List<TweenAnimation> SexDAList = [], PartnerDAList = [], DreamDAList = [], NameDaList = [], RandomNameDAList = [];
    [Stored] public List<TweenPath> SexDPList = [], PartnerDPList = [], DreamDPList = [], NameDPList = [], RandomNameDPList = [];

    FrameAnimation? _frameAnim;
    Lazy<NameCfgs> _nameConfigs = null!;
    ChoseState _choseState;
    string _account = "";
    Sex _sex = Sex.Female;

    static LoginCfg Cfg => AccountLogin.Instance!.LoginCfg;

    public ModuleEnum ModuleEnum => ModuleEnum.Gate;

    protected override void OnWake()
    {
        base.OnWake();
        _frameAnim = NameBG.GetInChildren<FrameAnimation>();
        _nameConfigs = Helper.lazyCfg<NameCfgs>(AssetRoot);
        SureBt.Clicked.Add(OnNameSureClick);
        RandomBt.Clicked.Add(OnNameRandomClick);
        foreach (var answer in ChangeStateBts) answer.Clicked.Add(ToNextState);
        var people = DreamBG.GetAllInChildren<Button>();
        people[0].Clicked.Add(OnFemaleClick);
        people[1].Clicked.Add(OnMaleClick);
        NameInput.EndEdit.Add(text => NameInput.SetWithoutNotify(WordFilter.Filter(text)));
        ChangeState(ChoseState.Sex);
    }

    public void Refresh(string account)
    {
        _account = account;
        AccountLogin.PlayMusic(Cfg.QuestionMusic);
    }

    public void ToNextState() => ChangeState(_choseState + 1);

    Page PageOf(ChoseState state) => state switch
    {
        ChoseState.Sex => new(SexBG, SexDAList, SexDPList),
        ChoseState.Partner => new(PartnerBG, PartnerDAList, PartnerDPList),
        ChoseState.Dream => new(DreamBG, DreamDAList, DreamDPList),
        ChoseState.Name => new(NameBG, NameDaList, NameDPList),
        ChoseState.Question => new(RandomNameBG, RandomNameDAList, RandomNameDPList),
        _ => new(HintBg, [], []),
    };

    public void ChangeState(ChoseState state)
    {
        if (state > ChoseState.End) return;
        _choseState = state;
        var page = PageOf(state);
        if (state > ChoseState.Sex)
        {
            var before = PageOf(state - 1);
            ChangeStageTweens(before.Animations, before.Paths, page.Paths, page.Animations);
            FadeOut(before.Root);
            page.Root.IsActive = true;
        }
        if (state == ChoseState.Name) this.AddTimer(_titleDelay, ShowTitle);
        else if (state == ChoseState.End) PlayTextAnim();
        else FadeIn(page.Root);
    }

    /// <summary>The page accepts input once it is fully visible.</summary>
    static void FadeIn(SceneObject page)
    {
        var group = page.Require<CanvasGroup>();
        group.FadeTo(1, _fadeTime).Ease(Ease.Linear).OnComplete(() => group.Interactable = true);
    }

    /// <summary>The page stops accepting input at once.</summary>
    static void FadeOut(SceneObject page)
    {
        var group = page.Require<CanvasGroup>();
        group.BlocksRaycasts = false;
        group.FadeTo(0, _leaveTime).OnComplete(() => page.IsActive = false);
    }

    public void ChangeStageTweens(List<TweenAnimation> prevA, List<TweenPath> prevP, List<TweenPath> currP, List<TweenAnimation> currA)
    {
        foreach (var animation in prevA) animation.PlayBackwards();
        foreach (var path in currP) path.Pause();
        foreach (var animation in currA) animation.Play();
        this.AddTimer(_pathDelay, () => PlayMove(prevP));
    }

    public void PlayMove(List<TweenPath> paths)
    {
        foreach (var path in paths) path.Play();
    }

    void ShowTitle()
    {
        if (_frameAnim.Live() is { } title) title.Play(IntitleUiShow);
        else IntitleUiShow();
    }

    /// <summary>Shows the name input after the title, with the cursor in it.</summary>
    public void IntitleUiShow()
    {
        if (_frameAnim.Live() is { } title) title.Object.IsActive = false;
        RandomBt.Object.IsActive = NameInput.Object.IsActive = SureBt.Object.IsActive = true;
        NameInput.Select();
    }

    public void OnFemaleClick() => ChooseSex(Sex.Female);
    public void OnMaleClick() => ChooseSex(Sex.Male);

    void ChooseSex(Sex sex)
    {
        _sex = sex;
        ChangeState(ChoseState.Name);
    }

    public void OnNameRandomClick()
    {
        var (prefixes, suffixes) = (_nameConfigs.Value.Prefix, _nameConfigs.Value.Suffix);
        NameInput.Text = prefixes[World.Random.Next(prefixes.Length)] + suffixes[World.Random.Next(suffixes.Length)];
    }

    public async void OnNameSureClick()
    {
        if (VisibleText.Of(NameInput.Text) != "")
        {
            ChangeState(ChoseState.Question);
            return;
        }
        await MessageBox.Refuse(Cfg.NameCannotEmpty).GetAwaiter().While(this);
        NameInput.Select();
    }

    /// <summary>Plays the greeting with a typewriter effect, then asks the server to create the role.</summary>
    public void PlayTextAnim() =>
        HintBg.GetInChildren<Label>()!.TypeTo(Cfg.RoleCreatedMsg, Cfg.HelloTime).Ease(Ease.Linear).OnComplete(CreateRole);

    async void CreateRole()
    {
        await this.Delay(Cfg.WaitTime);
        Gate.DoCreate(_account, NameInput.Text, _sex);
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (iUnPackable is CreateP { Result: CreateResult.Again }) AccountLogin.Instance?.ShowLoginPanel();
    }
}
