namespace Kelvarin.Game.Fight;

/// <summary>The root of the fight's scene, which starts everything in order.</summary>
public sealed partial class Loader : Component
{
    /// <summary>Names of the fighters and their shots, by which contacts are told apart.</summary>
    public const string PlayerActorName = "P", MonsterActorName = "M", PlayerAttackActorName = "PA", MonsterAttackActorName = "MA";

    static readonly WorldLocal<Loader?> _instance = new();

    [Stored] ArBackground _arBackground;
    [Stored] public RectTransform Canvas;
    [Stored] public FightManager Manager;

    /// <summary>Null outside the fight's scene.</summary>
    public static Loader? Instance => _instance.Value.Live();

    /// <summary>The fight's manager, for code that only exists inside its scene.</summary>
    public static FightManager Fight => Instance?.Manager ?? throw new InvalidOperationException("No fight is open");

    /// <summary>The middle of the screen, in canvas units from its lower left corner.</summary>
    public static Vector2 CrosshairPos { get => _crosshairPos.Value; private set => _crosshairPos.Value = value; }
    static readonly WorldLocal<Vector2> _crosshairPos = new();

    /// <inheritdoc cref="ArBackground.Open"/>
    public bool OpenAr() => _arBackground.Open();
    public void CloseAr() => _arBackground.Close();

    protected override void OnWake() => _instance.Value = this;

    protected override void OnFirstFrame()
    {
        CrosshairPos = Screen.Area.Size / 2 / Canvas.Object.Require<Canvas>().ScaleFactor;
        _arBackground.Initialize();
        Manager.Initialize();
        if (Manager.IsReady) Manager.StartFight();
        else Manager.Refuse();
    }
}
