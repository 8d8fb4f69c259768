using NetMsg.App;
using NetMsg.ParallelWorld;

namespace Kelvarin.Game;

/// <summary>The step that the cube shows.</summary>
public enum ParaState { Sign, Note, Waiting, Matching, Check }

/// <summary>
/// The parallel-world app: a cube that shows the current step of the cycle and performs it when tapped. While a step's panel is open, the
/// cube is faded out.
/// </summary>
[WindowOf(AppType.ParallelWorld)]
public partial class ParallelWorldManager : AppWindow
{
    const float _prevAphla = 150 / 255f, _nextAphla = 1, _fadeTime = 1;

    static readonly WorldLocal<ParallelWorldManager?> _instance = new();

    [Stored] Button _retureButton;
    [Stored] CubeItem _cubeItem;
    [Stored] SignRewardItem _signRewardItem;
    [Stored] DriftBottlePanel _driftBottlePanel;
    [Stored] PopStarPanel _popStarPanel;
    [Stored] ParalleWorldMessageBox _messageBox;
    [Stored, Child<Label>(0, 0), Child<Label>(1, 0)] SceneObject _hintObj;

    SceneObject _prevHintParent = null!, _nextHintParent = null!;
    Label _prevHint = null!, _nextHint = null!;
    Tween _hintSeq;

    /// <summary>Hints shown since the window was created.</summary>
    int _hintShowTimes;
    bool _isBusy;
    App _appInfo = null!;

    /// <summary>Null while the window doesn't exist.</summary>
    public static ParallelWorldManager? Instance => _instance.Value.Live();

    public PopStarPanel StarPanel => _popStarPanel;
    public ParalleWorldMessageBox MessageBox => _messageBox;

    /// <summary>Setting it refreshes the cube.</summary>
    public ParaState State
    {
        get;
        set
        {
            field = value;
            _cubeItem.Refresh(value);
        }
    }

    static ParallelWorld Model => Player.Current.ParallelWorld;
    StringCfg Texts => Helper.getCfg<StringCfg>(AssetRoot);
    ParallelWorldCfg Cfg => Helper.getCfg<ParallelWorldCfg>(AssetRoot);

    protected override Button BackButton => _retureButton;

    public override void Initialize()
    {
        _instance.Value = this;
        (_prevHintParent, _nextHintParent) = (_hintObj.Child(0), _hintObj.Child(1));
        (_prevHint, _nextHint) = (_prevHintParent.GetChildComponent<Label>(0)!, _nextHintParent.GetChildComponent<Label>(0)!);
        _hintSeq = this.Sequence()
            .Append(_prevHint.FadeTo(_prevAphla, 1).Ease(Ease.OutQuad))
            .Insert(0.8f, _nextHint.FadeTo(_nextAphla, 1).Ease(Ease.OutQuad))
            .BackAndForth().KeepAlive().Pause();
        _cubeItem.Get<Button>()!.Clicked.Add(OnCubeBtnClick);
    }

    /// <summary>The star game is stacked over this window, which stays open behind it. Only the scenery needn't be drawn then.</summary>
    public override void OnPause() => Get<Image>()!.IsEnabled = false;

    public override void OnResume()
    {
        Get<Image>()!.IsEnabled = true;
        base.OnResume();
    }

    public override async CoroutineTask CheckSynchronized(App app) => await Model.GetParallelWorldAsync();

    public override void OnRefresh(App app)
    {
        _appInfo = app;
        // A step's panel may have been open when the connection broke or the window was closed.
        _driftBottlePanel.Hide();
        _signRewardItem.Object.IsActive = false;
        _cubeItem.Fade(false, 0);
        Refresh(Model);
    }

    /// <summary>Shows the model's state.</summary>
    public void Refresh(ParallelWorld world)
    {
        State = world.State switch
        {
            ParallelWorldState.Make => ParaState.Note,
            ParallelWorldState.WaitToMake => ParaState.Waiting,
            ParallelWorldState.WaitToMatch => ParaState.Matching,
            ParallelWorldState.Match => ParaState.Check,
            ParallelWorldState.Reward => ParaState.Sign,
            _ => State,
        };
        ShowHint(false);
        if (State is ParaState.Waiting or ParaState.Matching) _cubeItem.DottedLineFade(false, _fadeTime);
    }

    void OnCubeBtnClick()
    {
        switch (State)
        {
            case ParaState.Sign: SignIn(); break;
            case ParaState.Note:
                _cubeItem.Fade(true, _fadeTime);
                _driftBottlePanel.Display();
                break;
            case ParaState.Check: CheckMatchedNoteAsync(); break;
            case ParaState.Waiting or ParaState.Matching:
                _cubeItem.DottedLineFade(true, _fadeTime);
                ShowHint(true);
                break;
        }
    }

    /// <summary>Performs one step at a time, so that a double tap sends one request.</summary>
    async void SignIn()
    {
        if (_isBusy) return;
        _isBusy = true;
        if (!await CheckCanSignAsync())
        {
            _isBusy = false;
            SimpleMsgBox.Instance.DisplaySginEggFull(OpenEggApp);
            return;
        }
        var result = await Model.SignInAsync();
        _isBusy = false;
        if (IsDestroyed) return;
        if (result != ChangeStateResult.Success)
        {
            ShowRefusal();
            return;
        }
        _cubeItem.DestroyParticle();
        _cubeItem.Fade(true, _fadeTime);
        _signRewardItem.Display(Cfg.GetEggRewardNum(_appInfo.Level));
    }

    /// <summary>Whether the eggs fit next to those that the player has.</summary>
    public async CoroutineTask<bool> CheckCanSignAsync() =>
        await Player.Current.Hatch.HasRoomForAsync(Cfg.GetEggRewardNum(_appInfo.Level));

    void OpenEggApp()
    {
        FrameStack.Close(this);
        if (Player.Current.AppSets.GetAppByCfgId((int)AppType.Egg) is { } eggs) WindowManager.Show(eggs);
    }

    /// <summary>The eggs have been looked at; a bottle is next.</summary>
    public void OnCheckRwdComplete()
    {
        _signRewardItem.Object.IsActive = false;
        _cubeItem.Fade(false, _fadeTime);
        State = ParaState.Note;
    }

    async void CheckMatchedNoteAsync()
    {
        if (_isBusy) return;
        _isBusy = true;
        _cubeItem.Fade(true, _fadeTime);
        ShowHint(false);
        var reply = await Model.GetDriftBottleAsync();
        _isBusy = false;
        if (IsDestroyed) return;
        if (reply is { Result: GetDriftBottleResult.Success, Info: { } bottle }) _driftBottlePanel.Display(bottle);
        else if (reply.Result == GetDriftBottleResult.StateError) ShowRefusal();
        else
        {
            // Nothing was found, or the last draw was used before the game was closed: the next eggs are due.
            _ = SimpleMsgBox.Instance.DisplayCaution(Texts.NoBottle, isAutoHide: false);
            EndMatching();
        }
    }

    /// <summary>The bottle's panel has its own ways out, and the title bar's arrow would do nothing.</summary>
    public void ShowBackButton(bool isShown) => _retureButton.Live()?.Object.IsActive = isShown;

    /// <summary>The editor has thrown a bottle.</summary>
    public async void OnSendNote(int themeIndex, string text) =>
        Finish(await Model.SendDriftBottleAsync(themeIndex, text).While(this), ParaState.Matching);

    /// <summary>The editor was cancelled.</summary>
    public async void CancelSendNote() => Finish(await Model.CancelDriftBottleAsync().While(this), ParaState.Waiting);

    /// <summary>The reader was closed. The next eggs are due once all draws are used up.</summary>
    public void OnCallSenderOrNot()
    {
        if (Model.MatchTimes > 0) _cubeItem.Fade(false, _fadeTime);
        else EndMatching();
    }

    async void EndMatching() => Finish(await Model.ChangeToRewardAsync().While(this), ParaState.Sign);

    /// <summary>Brings the cube back in its next state or, after a refusal, in the true one.</summary>
    void Finish(ChangeStateResult result, ParaState next)
    {
        if (result != ChangeStateResult.Success)
        {
            ShowRefusal();
            return;
        }
        _cubeItem.Fade(false, _fadeTime);
        State = next;
        if (next is ParaState.Waiting or ParaState.Matching) _cubeItem.DottedLineFade(false, _fadeTime);
    }

    async void ShowRefusal()
    {
        FlyTip.Refuse(Texts.ParaOutOfStep);
        var world = await Model.GetParallelWorldAsync().While(this);
        _cubeItem.Fade(false, _fadeTime);
        Refresh(world);
    }

    /// <summary>The cube's count-down has ended.</summary>
    public async void OnWaitingEnd() => Refresh(await Model.GetParallelWorldAsync().While(this));

    /// <summary>Shows the bubble. The first taps bring random hints, the next one the final hint, which then stays.</summary>
    public void ShowHint(bool show)
    {
        _hintObj.IsActive = show;
        if (!show)
        {
            _hintSeq.Pause();
            return;
        }
        _hintSeq.Play();
        if (_hintShowTimes > Cfg.ClickTimes) return;
        var hint = _hintShowTimes < Cfg.ClickTimes ? Cfg.RandomHints[World.Random.Next(Cfg.RandomHints.Length)] : Cfg.DefaultHint;
        _hintShowTimes++;
        (_prevHint.Text, _nextHint.Text) = (hint.FirstDesc, hint.SecondDesc);
        _prevHintParent.IsActive = !string.IsNullOrWhiteSpace(hint.FirstDesc);
        _nextHintParent.IsActive = !string.IsNullOrWhiteSpace(hint.SecondDesc);
    }
}
