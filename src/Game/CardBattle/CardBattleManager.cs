namespace Kelvarin.Game;

// Placeholders for the battle scene, with the members that guides call.

/// <summary>The root frame of the battle scene.</summary>
public sealed partial class CardBattleManager : Frame
{
    [Stored] public Button ReturnButton;

    /// <summary>The frame, or <c>null</c> outside the battle scene.</summary>
    public static CardBattleManager? Instance => null;
}

/// <summary>Offers to skip a tutorial battle.</summary>
public sealed partial class TutorialSkipPanel : AssetRootWidget
{
    /// <summary>The panel. It exists only in the battle scene.</summary>
    public static TutorialSkipPanel Instance => throw new InvalidOperationException("no tutorial battle is running");
}

/// <summary>The view of a card on the board.</summary>
public sealed partial class FieldCardRenderer : Widget
{
    /// <summary>The card that it shows.</summary>
    public CardCfg? Cfg { get; set; }
}

/// <summary>The player's seat in a tutorial battle.</summary>
public static class TutorialAgent
{
    /// <summary>The kind of event that a guide is waiting for.</summary>
    public static WaitingOpType WaitOpType { get; set; }

    /// <summary>The seat signals it once for each event of <see cref="WaitOpType"/> that has been played.</summary>
    public static AsyncCompletedWaiter? CardOpWaiter { get; set; }
}
