using Script.UI.CardBattle.Agents;

namespace Kelvarin.Game;

/// <summary>The root frame of the battle scene. It connects the seat to the views, and owns what they share: tables and pools.</summary>
public sealed partial class CardBattleManager : Frame
{
    static readonly WorldLocal<CardBattleManager?> _instance = new();

    /// <summary>Opens the panel for giving up.</summary>
    [Stored] public Button ReturnButton;
    [Stored] public BattleRenderer BattleRenderer;
    [Stored] public EffectCache Effects;
    [Stored] public TutoRewardPanel TutoRwdPanel;
    [Stored] MessagePanel _messagePanel;
    [Stored] BattlePreloader _preloader;
    [Stored, Template] string _crystalBreak = "Card_Boom_Shuijin";

    BattleSeat? _seat;

    /// <summary>The frame, or <c>null</c> outside the battle scene.</summary>
    public static CardBattleManager? Instance => _instance.Value.Live();

    public static CardBattleManager Current => Instance ?? throw new InvalidOperationException("no battle scene is loaded");

    /// <summary>The seat of the battle that is shown or being loaded; otherwise <c>null</c>.</summary>
    public static BattleSeat? Seat => _instance.Value?._seat ?? LoadingSeat;

    public static Agent Agent => Seat?.Agent ?? throw new InvalidOperationException("no battle is running");

    /// <summary>The seat that the next battle scene takes.</summary>
    internal static BattleSeat? LoadingSeat { get => _loadingSeat.Value; set => _loadingSeat.Value = value; }
    static readonly WorldLocal<BattleSeat?> _loadingSeat = new();

    public FreeUsedList<HandCardRenderer> CardHandsList { get; private set; } = null!;
    public FreeUsedList<FieldCardRenderer> CardBoadList { get; private set; } = null!;
    public FreeUsedList<Transform> CrystalBreak { get; private set; } = null!;

    public StringCfg StrCfg => Helper.getCfg<StringCfg>(AssetRoot);
    public CardBattleCfg CardBatCfg => Helper.getCfg<CardBattleCfg>(AssetRoot);
    public CardSkinCfgs CardSkinCfgs => Helper.getCfg<CardSkinCfgs>(AssetRoot);
    public DragonShareCfg DragonShareCfg => Helper.getCfg<DragonShareCfg>(AssetRoot);
    public MoneyCfg MoneyCfg => Helper.getCfg<MoneyCfg>(AssetRoot);

    public Sprite GetHeadSprite(int headId) => HeadSprites.Head(headId, AssetRoot);

    public Sprite GetPortraitSprite(int headId) => Helper.getCfg<HeadCfgs>(AssetRoot)[headId].Portrait.LoadSprite(AssetRoot);

    protected override void OnCreate()
    {
        (_instance.Value, _seat, LoadingSeat) = (this, LoadingSeat, null);
        CardHandsList = this.CreatePool<HandCardRenderer>();
        CardBoadList = this.CreatePool<FieldCardRenderer>();
        CrystalBreak = new(this, () => _crystalBreak.LoadGameObject(AssetRoot).Copy().Transform);
        ReturnButton.Clicked.Add(_messagePanel.Display);
        ReturnButton.Interactable = false;
    }

    protected override void OnWake() => StopMusic();

    protected override void OnFirstFrame()
    {
        if (_seat is not null) Start(_seat);
    }

    async void Start(BattleSeat seat)
    {
        seat.Agent.SetRender(BattleRenderer);
        // The battle doesn't wait for this: whatever is still missing is loaded on first use.
        _ = _preloader.Run(this, seat.Agent);
        await seat.ReadyWaiter;
        if (!seat.IsStopped) seat.Agent.Start();
    }

    protected override void OnFrame()
    {
        if (_seat is not { IsStopped: false }) return;
        // The notice of a lost connection leads to the login. A battle that went on behind it would end for a player who is gone.
        if (Gate.IsLeaving) _seat.Stop();
        else _seat.Agent.Update();
    }

    /// <summary>The back key opens the panel for giving up. It never hides the battle.</summary>
    public override void OnBackrack()
    {
        if (ReturnButton is { IsInteractable: true, Object.IsActiveInTree: true }) _messagePanel.Display();
    }

    /// <summary>The battle goes on behind a call: its clock doesn't wait, and a hidden view would never finish its animations.</summary>
    public override void OnPause() { }

    /// <summary>Nobody can give up a battle that is over.</summary>
    public void OnGameOver()
    {
        if (_messagePanel.IsVisible) _messagePanel.Hide();
        ReturnButton.Interactable = false;
    }

    /// <summary>Hides the battle and its end panel, which would go on blocking the back key.</summary>
    public void OnExit()
    {
        CanvasHelper.Instanse!.DisplayArea.Object.GetInChildren<BattleOverPanel>(onlyActive: true)?.Hide();
        Hide();
    }

    public override void Hide()
    {
        base.Hide();
        StopMusic();
    }

    protected override void OnDestroy()
    {
        _seat?.Stop();
        if (_instance.Value == this) _instance.Value = null;
    }

    static void StopMusic()
    {
        if (AudioManager.IsReady) AudioManager.Stop(AudioChannelType.Background);
    }
}
