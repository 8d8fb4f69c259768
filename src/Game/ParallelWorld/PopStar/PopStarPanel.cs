namespace Kelvarin.Game;

/// <summary>
/// The star game: a tap removes a group of touching stars of one colour. Its animator plays the announcements between the steps and calls
/// the next step at their end.
/// </summary>
public partial class PopStarPanel : Frame, IIdleModifier
{
    const string _levelStart = "LevelStart", _levelPass = "LevelPass", _levelEnd = "LevelEnd", _rewardScore = "RewardScore",
        _gameStart = "GameStart";
    const int _rowNum = PopStarCfg.RowNum, _colNum = PopStarCfg.ColNum;
    const float _fireworksTime = 1, _tipTime = 3, _comboTime = 2, _buttonTravel = -15;

    /// <summary>Semitones by which the sound of a group's stars rises. Further stars repeat the last five.</summary>
    static readonly int[] _scale = [0, 2, 4, 7, 9, 12, 14, 16, 19, 21, 24];
    const int _repeatedNotes = 5;

    [Stored] Button _startBtn, _backBtn;
    [Stored] Transform _fireWorkAnchor, _starContainer;
    [Stored] Image _comboImage;
    [Stored] Label _highestScoreTxt, _topLevelTxt, _midLevelTxt, _topNeedScoreTxt, _midNeedScoreTxt, _curScoreTxt, _deleteTipsTxt;
    [Stored] Label _leftStarNumTxt, _rwdScoreTxt;
    [Stored, Child<Label>(1)] SceneObject _passReward;
    [Stored] SceneObject _rwdOutLimitHint;
    [Stored] GameOverPanel _gameOverPanel;

    readonly List<Star> _leftStars = [];
    StarBoard<Star> _starsMatrix = null!;
    FreeUsedList<Star> _freeUsedList = null!;
    AudioSource _foreground = null!;
    Animator _animator = null!;
    bool _isBeingDelete, _starInitFinish = true, _pass;
    float _fixedOldValue;
    int _curLevel, _curScore, _startScore;

    public bool IsIdle => false;

    public PopStarCfg StarCfg => Helper.getCfg<PopStarCfg>(AssetRoot);

    /// <summary>Setting it starts that level.</summary>
    public int CurLevel
    {
        get => _curLevel;
        set
        {
            if (value > 0) StartLevel(value);
        }
    }

    public int CurScoure
    {
        get => _curScore;
        private set
        {
            _curScore = value;
            _curScoreTxt.Text = $"{value}";
        }
    }

    /// <summary>False while the stars appear, one at each physics step, which then has the length that the table gives.</summary>
    public bool StarInitFinish
    {
        get => _starInitFinish;
        private set
        {
            _starInitFinish = value;
            World.Clock.FixedStep = value ? _fixedOldValue : StarCfg.GenerateInterval;
        }
    }

    /// <summary>Whether a tap on a star counts now.</summary>
    public bool CanPlay => _starInitFinish && !_isBeingDelete;

    /// <summary>The stars by row, from the bottom, and column; null for an empty cell.</summary>
    public StarBoard<Star> Board => _starsMatrix;

    protected override void OnCreate()
    {
        _starsMatrix = new(star => star.Color, (star, i, j) => star.SetDesPosition(i, j));
        _freeUsedList = new(this, CreateStar);
        _foreground = Get<AudioSource>()!;
        _animator = Get<Animator>()!;
        _fixedOldValue = World.Clock.FixedStep;
        _backBtn.Clicked.Add(OnBackBtnClick);
        var press = _startBtn.Get<EventTrigger>()!;
        press.On(PointerEventKind.Down).Add(_ => OnStarBtnDown());
        press.On(PointerEventKind.Up).Add(OnStarBtnUp);
    }

    public override void Show()
    {
        base.Show();
        AudioManager.Play(AudioChannelType.Background, StarCfg.BackgroundAudio, isLoop: true);
    }

    public override void Hide()
    {
        base.Hide();
        _gameOverPanel.Hide();
        StarInitFinish = true;
        AudioManager.Stop(AudioChannelType.Background);
        // The phone's own music goes on.
        if (Player.Instance is { Music.MusicId: > 0 and var music }) HomePage.Instance?.PlayMusic(true, music);
        StopRoutines();
        EmptyBoard();
    }

    void EmptyBoard()
    {
        _freeUsedList.Recycle();
        _starsMatrix.Clear();
        _leftStars.Clear();
    }

    void OnStarBtnDown() => _startBtn.Object.Rect!.AnchoredPosition = new(0, _buttonTravel);

    void OnStarBtnUp(PointerEvent e)
    {
        _startBtn.Object.Rect!.AnchoredPosition = default;
        if (!e.IsTapOn(_startBtn.Object)) return;
        _animator.SetTrigger(_gameStart);
        CurLevel = 1;
    }

    void StartLevel(int level)
    {
        _curLevel = level;
        _pass = _isBeingDelete = false;
        ShowReward(level);

        int target = PopStarCfg.GetScoreByLevel(level);
        (_topLevelTxt.Text, _midLevelTxt.Text) = (string.Format(StarCfg.LevelFmt, level), $"{level}");
        (_topNeedScoreTxt.Text, _midNeedScoreTxt.Text) = (string.Format(StarCfg.NeedScoreFmt, target), $"{target}");
        if (level == 1) CurScoure = 0;
        _startScore = _curScore;
        SetHighestScore();
        _animator.SetTrigger(_levelStart);
        PlayOnce(StarCfg.LevelStartAudio);
    }

    void ShowReward(int level)
    {
        // What the battery has no room for is lost.
        int stamina = Math.Min(StarCfg.RewardNum, Player.Current.GetMaxStamina() - Player.Current.Stamina);
        bool hasReward = level >= StarCfg.RewardLevel;
        _passReward.GetChildComponent<Label>(1)!.Text = $"+{stamina}";
        _passReward.IsActive = hasReward && stamina > 0;
        _rwdOutLimitHint.IsActive = hasReward && stamina <= 0;
    }

    [ClipCall]
    void OnLevelStartAnimOver()
    {
        // The stars that were left are gone by now, but a very late burst would still hold one.
        EmptyBoard();
        Run(InitStarsMatrix());
    }

    /// <summary>Begins the level again, with a new board and the score that it began with.</summary>
    [ClipCall(IsOptional = true)]
    public void ReStartLevel()
    {
        StopRoutines();
        EmptyBoard();
        _pass = _isBeingDelete = false;
        CurScoure = _startScore;
        _animator.SetTrigger(_levelStart);
    }

    IEnumerator<Wait> InitStarsMatrix()
    {
        StarInitFinish = false;
        for (int i = 0; i < _rowNum; i++)
        {
            for (int j = 0; j < _colNum; j++)
            {
                var star = _freeUsedList.Alloc(_starContainer.Object);
                star.Initialize(StarCfg, World.Random.Next(StarCfg.StarIcons.Length), i, j);
                star.SetDesPosition(i, j);
                star.StartMove();
                _starsMatrix[i, j] = star;
                yield return Wait.Step;
            }
        }
        StarInitFinish = true;
    }

    Star CreateStar()
    {
        var star = StarCfg.StarPrefab.LoadGameObject(AssetRoot).Copy(_starContainer.Object).Get<Star>()!;
        star.Object.Rect!.Size = new(CanvasHelper.ScreenWidth / _colNum);
        return star;
    }

    public void OnStarClick(Star star)
    {
        if (_isBeingDelete || !_starInitFinish) return;
        var group = _starsMatrix.GetSelectedStars(star.IndexI, star.IndexJ);
        if (group.Count > 1) Run(DeleteStars(group));
    }

    IEnumerator<Wait> DeleteStars(List<(int I, int J)> group)
    {
        _isBeingDelete = true;
        var effect = StarCfg.GetComboEffect(group.Count)!;
        RefreshScore(group.Count);
        PlayComboEffect(effect);
        for (int k = 0; k < group.Count; k++)
        {
            var (i, j) = group[k];
            var star = _starsMatrix[i, j]!;
            _starsMatrix[i, j] = null;
            Burst(star, effect, k);
            yield return Wait.Seconds(StarCfg.DeleteInterval);
        }
        _isBeingDelete = false;
        CheckPass();
        _starsMatrix.AdjustMatrix();
        CheckEnd();
    }

    void Burst(Star star, ComboEffect effect, int order)
    {
        int note = order < _scale.Length ? order : _scale.Length - _repeatedNotes + (order - _scale.Length) % _repeatedNotes;
        float pitch = MathF.Pow(2, _scale[note] / 12f);
        star.OnDelete(effect.StarDeAudio, effect.StarDeParticles[star.Color], _freeUsedList.Free, pitch);
    }

    void RefreshScore(int deleteCount)
    {
        int points = PopStarCfg.GetScoreByDeleteCount(deleteCount);
        CurScoure += points;
        _deleteTipsTxt.KillTweens();
        _deleteTipsTxt.Text = string.Format(StarCfg.DeleteTipsFmt, deleteCount, points);
        _deleteTipsTxt.Color = _deleteTipsTxt.Color with { A = 1 };
        _deleteTipsTxt.FadeTo(0, _tipTime);
    }

    void PlayComboEffect(ComboEffect effect)
    {
        if (!string.IsNullOrWhiteSpace(effect.ComboImgae))
        {
            _comboImage.KillTweens();
            _comboImage.Transform.KillTweens();
            _comboImage.Sprite = effect.ComboImgae.LoadSprite(AssetRoot);
            _comboImage.SetNativeSize();
            _comboImage.Color = Color.White;
            _comboImage.FadeTo(0, _comboTime).Ease(Ease.InQuad);
            _comboImage.Transform.LocalScale = new(0.4f);
            _comboImage.Transform.ScaleTo(1, 0.35f).Ease(Ease.OutBack);
        }
        PlayOnce(effect.ComboAudio);
        if (!string.IsNullOrWhiteSpace(effect.Fireworks)) ShowFireworks(effect.Fireworks);
    }

    void ShowFireworks(string template)
    {
        var assets = new VirtualAssetRoot();
        var fireworks = template.LoadGameObject(assets).Copy(_fireWorkAnchor.Object);
        this.AddTimer(_fireworksTime, () =>
        {
            fireworks.Destroy();
            AssetManager.Release(assets);
        });
    }

    /// <summary>Announces the level's target when it is reached. The level goes on until no group is left.</summary>
    void CheckPass()
    {
        if (_pass || _curScore < PopStarCfg.GetScoreByLevel(_curLevel)) return;
        _pass = true;
        _animator.SetTrigger(_levelPass);
        PlayOnce(StarCfg.LevelPassAudio);
    }

    void CheckEnd()
    {
        if (!_starsMatrix.IsOver(_leftStars)) return;
        // From here on, no star reacts to taps.
        _isBeingDelete = true;
        _leftStarNumTxt.Text = $"{_leftStars.Count}";
        _rwdScoreTxt.Text = $"{StarCfg.GetRwdScoreByLeftCount(_leftStars.Count)}";
        _animator.SetTrigger(_levelEnd);
    }

    [ClipCall]
    void OnRwdScoreAnimHalf() => Run(DeleteLeftStars());

    IEnumerator<Wait> DeleteLeftStars()
    {
        for (int k = _leftStars.Count - 1; k >= 0; k--)
        {
            Burst(_leftStars[k], StarCfg.ComboEffects[0], order: 0);
            yield return Wait.Seconds(StarCfg.DeleteInterval);
        }
        _animator.SetTrigger(_rewardScore);
    }

    [ClipCall]
    void SetCurScore() => CurScoure += StarCfg.GetRwdScoreByLeftCount(_leftStars.Count);

    [ClipCall]
    async void OnRwdScoreAnimOver()
    {
        var record = await Player.Current.ParallelWorld.GetPopStarAsync().While(this);
        if (!IsVisible) return;
        if (_curScore < PopStarCfg.GetScoreByLevel(_curLevel))
        {
            record.PassGame(_curScore, false);
            SetHighestScore();
            _gameOverPanel.Display(_curScore);
            PlayOnce(StarCfg.GameOverAudio);
            return;
        }
        record.PassGame(_curScore, _curLevel >= StarCfg.RewardLevel);
        CurLevel = _curLevel + 1;
    }

    async void SetHighestScore()
    {
        var record = await Player.Current.ParallelWorld.GetPopStarAsync().While(this);
        _highestScoreTxt.Text = string.Format(StarCfg.HighestScoreFmt, record.Score);
    }

    void PlayOnce(string clip)
    {
        if (!string.IsNullOrWhiteSpace(clip)) _foreground.PlayEffect(clip.LoadAudioClip(AssetRoot));
    }

    void OnBackBtnClick() => ParallelWorldManager.Instance?.MessageBox.DisplayPopStarBack(OnQuitClick);

    void OnQuitClick() => FrameStack.Close(this);
}
