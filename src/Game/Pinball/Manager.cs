using NetMsg.App;
using NetMsg.Music;

namespace Kelvarin.Game.Pinball;

/// <summary>A piece that must drop the balls it holds when they are reset.</summary>
public interface IInterruptedable
{
    void OnBallReset();
}

/// <summary>
/// One round of pinball: its balls, its score and its end. Callers set <see cref="BossId"/> and <see cref="OnGameEnd"/>, then load
/// <see cref="LoadScene.Pinball"/>. Without a login, a round has the balls of level 1, free revivals and no reward.
/// </summary>
[StoredName("PinballManager")]
public sealed partial class Manager : AssetNodeWidget, IPausable
{
    /// <summary>Two steps a frame, so that a ball answers a flipper at once.</summary>
    const float FixedStep = 1 / 120f;
    static readonly Vector3 Gravity = new(0, -5, -30);

    [Stored] public PinballPanel Panel;
    [Stored] public Flipper LeftFlipper, RightFlipper;
    [Stored] public StartKicker StartKicker;
    [Stored] public Vector3 BallStorePos;
    [Stored] Transform _centerPoint, _candyParent;
    [Stored] Vector3 _skillEffectPoint;
    [Stored] ParticleSystem[] _altars = [];
    [Stored] AudioSource _audioSrc;

    readonly List<IInterruptedable> _interruptedables = [];
    FreeUsedList<Ball> _ballAllocer = null!;
    Player? _player;
    bool _isWin, _isLeaving, _showsPausedBalls;
    int _spent;

    /// <summary>The running round; null outside the scene.</summary>
    public static Manager? Instance { get => _instance.Value.Live(); private set => _instance.Value = value; }
    static readonly WorldLocal<Manager?> _instance = new();

    /// <summary>The next round's boss, a row of <see cref="PinballBossCfgs"/>.</summary>
    public static int BossId { get => _bossId.Value; set => _bossId.Value = value; }
    static readonly WorldLocal<int> _bossId = new(() => 1);

    /// <summary>Called with the result instead of returning to the phone, and must switch the scene. Cleared with the round.</summary>
    public static Action<bool>? OnGameEnd { get => _onGameEnd.Value; set => _onGameEnd.Value = value; }
    static readonly WorldLocal<Action<bool>?> _onGameEnd = new();

    public Boss Boss { get; private set; } = null!;

    /// <summary>The balls in play, including those that a piece holds.</summary>
    public List<Ball> Balls { get; } = [];

    /// <summary>The collected candies, one entry for each food.</summary>
    public List<PinballFoodReward> Candys { get; } = [];

    public PinballManagerCfg ManagerCfg => Helper.getCfg<PinballManagerCfg>(AssetRoot);

    /// <summary>True from a win or a loss until a revival.</summary>
    public bool IsOver { get; private set; }

    /// <summary>True while a dialog holds the balls and the boss.</summary>
    public bool IsPaused { get; private set; }

    public bool IsInPlay => !IsOver && !IsPaused;
    public bool IsStopped => IsOver;

    /// <summary>False in a round that began without a login.</summary>
    public bool HasReward => _player is not null;

    /// <summary>The stamina that a revival costs.</summary>
    public int RevivePrice => HasReward ? ManagerCfg.RevivePrice : 0;

    /// <summary>The gold of this round, within the limit that the server pays.</summary>
    public int Gold
    {
        get;
        set
        {
            field = PinballReward.LimitGold(value, _spent);
            Panel.UpdateUiCoin(field);
        }
    }

    /// <summary>Null also once the connection is lost.</summary>
    Player? LoggedInPlayer => _player == Player.Instance ? _player : null;

    protected override void OnWake()
    {
        World.Part<Physics3D>().Gravity = Gravity;
        World.Clock.FixedStep = FixedStep;
        World.Input.MultiTouch = true;
        Instance = this;
        _player = Player.Instance;
        _ballAllocer = new(this, SpawnBall);

        int level = _player?.AppSets.GetAppByCfgId((int)AppType.Music)?.Level ?? 1;
        for (int i = ManagerCfg.BallsAt(level); i > 0; i--) GenerateBall();
        var bossCfg = Helper.getCfg<PinballBossCfgs>(AssetRoot)[BossId] ?? throw new InvalidOperationException($"No boss {BossId}");
        Boss = bossCfg.Model.LoadGameObject(AssetRoot).Copy(_centerPoint.Object).Add<Boss>();
        Boss.Initialize(bossCfg, _skillEffectPoint, _altars);
        PlaceCandies();
        Panel.Initialize();
    }

    protected override void OnFirstFrame() => Play(ManagerCfg.GameStart);

    protected override void OnQuit() => ClaimReward();

    protected override void OnDestroy()
    {
        Instance = null;
        OnGameEnd = null;
        _interruptedables.Clear();
        ClaimReward();
    }

    /// <summary>Puts a new ball in the plunger lane.</summary>
    public void GenerateBall() => AllocBall().BlinkTo(ManagerCfg.StartPoint);

    /// <summary>Brings a ball into play; the caller places it.</summary>
    public Ball AllocBall()
    {
        var ball = _ballAllocer.Alloc();
        ball.Object.IsActive = true;
        Balls.Add(ball);
        if (IsPaused) ball.Freeze(this, _showsPausedBalls);
        return ball;
    }

    /// <summary>Takes a ball out of play; with the last one the round is lost.</summary>
    public void FreeBall(Ball ball)
    {
        if (!Balls.Remove(ball)) return;
        _ballAllocer.Free(ball);
        ball.BlinkTo(BallStorePos);
        if (Balls.Count == 0) GameEnd(false);
        else Play(ManagerCfg.LostBall);
    }

    /// <summary>Stops the game's time and shows the result. Only the first end counts, until a revival.</summary>
    public void GameEnd(bool isWin)
    {
        if (IsOver) return;
        (IsOver, _isWin) = (true, isWin);
        Play(isWin ? ManagerCfg.MissionFinish : ManagerCfg.MissionFail);
        if (isWin) Panel.DisplayWin();
        else Panel.DisplayContinue();
    }

    /// <summary>Deducts <see cref="RevivePrice"/>; false if the player can't afford it.</summary>
    public bool PayRevival() => _player is null || LoggedInPlayer?.CheckDeductStamina(RevivePrice) == true;

    /// <summary>Revives a lost round with one ball. The caller has paid.</summary>
    public void ReStart()
    {
        IsOver = false;
        LoggedInPlayer?.Music.Revive();
        GenerateBall();
    }

    /// <summary>Freezes the balls and the boss until <see cref="Resume"/>.</summary>
    public void Pause(bool showBalls)
    {
        (IsPaused, _showsPausedBalls) = (true, showBalls);
        foreach (var ball in Balls) ball.Freeze(this, showBalls);
        Boss.OnPause();
    }

    public void Resume()
    {
        IsPaused = false;
        foreach (var ball in Balls) ball.Thaw(this);
        Boss.OnResume();
    }

    /// <summary>Hands the result to the caller, or returns to the phone. The reward is claimed when the scene is destroyed.</summary>
    public void Leave(bool isWin)
    {
        if (_isLeaving) return;
        _isLeaving = IsOver = true;
        Pause(showBalls: true);
        if (OnGameEnd is { } callback) callback(isWin);
        else LoadScene.Load(Player.Instance is null ? LoadScene.DiaryLaunch : LoadScene.MainScene);
    }

    /// <summary>Takes gold that was earned in this round.</summary>
    public void Spend(int gold)
    {
        _spent += gold;
        Gold -= gold;
    }

    public void GetCandy(int cfgId, int num)
    {
        var candy = Candys.Find(candy => candy.FoodId == cfgId);
        if (candy is null) Candys.Add(candy = new(cfgId, 0));
        candy.Number = PinballReward.LimitFood(candy.Number + num);
        Panel.UpdateUiCandyAmount(candy);
    }

    public void Register(IInterruptedable interruptedable) => _interruptedables.Add(interruptedable);

    public void OnBallReset()
    {
        foreach (var piece in _interruptedables) piece.OnBallReset();
    }

    /// <summary>Moves every ball to the reset point, from where it heads down the table at its former speed.</summary>
    public void ResetBalls()
    {
        OnBallReset();
        foreach (var ball in Balls)
        {
            ball.BlinkTo(ManagerCfg.ResetPoint);
            ball.Velocity = new(0, 0, -ball.Velocity.Length());
        }
    }

    /// <summary>Plays a sound that belongs to no piece.</summary>
    public void Play(string sound) => _audioSrc.PlayEffect(sound.LoadAudioClip(AssetRoot));

    Ball SpawnBall() => this.Instantiate<Ball>(null).OnSpawn(ManagerCfg.SpawnBall.LoadAudioClip(AssetRoot));

    void PlaceCandies()
    {
        var foods = Helper.getCfg<FoodCfgs>(AssetRoot);
        // Tables are shared, so copies are shuffled.
        var (kinds, points) = (ManagerCfg.CandyInfos.ToList(), ManagerCfg.CandyPoints.ToList());
        kinds.Shuffle();
        points.Shuffle();
        foreach (var (kind, point) in kinds.Zip(points).Take(ManagerCfg.CandyNumber))
            foods[kind.CandyId]!.Model.LoadGameObject(AssetRoot).Copy(_candyParent.Object).Add<Candy>().Initialize(point, kind);
    }

    void ClaimReward()
    {
        LoggedInPlayer?.Music.GetPinballReward(_isWin, Gold, Candys);
        _player = null;
    }
}
