using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum MainMenuPageType { Fixed, Main, Undocked }

/// <summary>A page as a new player finds it.</summary>
public sealed partial class AppPosInitCfg
{
    [Stored] public string Name = "";

    /// <summary>Places for icons.</summary>
    [Stored] public int AnchorNumber;
    [Stored] public int[] AppIds = [];
}

public sealed partial class HomePageCfg
{
    /// <summary>Places on a page that the player adds.</summary>
    [Stored] public int UndockedPageNum;

    /// <summary>Seconds until an icon can be dragged.</summary>
    [Stored] public float LongPressTime;
    [Stored] public float DragSwitchTime;
    [Stored] public float DragNewPageDelay;
    [Stored] public int MaxPageNumber;
    [Stored] public int WindowLiveTime;

    /// <summary>The dock, which does not slide, then the pages.</summary>
    [Stored] public AppPosInitCfg[] AppPosInit = [];

    /// <summary>The system bar over an app that has no colour of its own.</summary>
    [Stored] public Color FixedLayerColor;
    [Stored, Template] public string StoreInteraction = "";
    [Stored, Template] public string KelvarinInteraction = "";
    [Stored, Template] public string SetInteraction = "";
    [Stored, Template] public string ChatInteraction = "";
    [Stored, Template] public string ParallelWorldInteraction = "";
    [Stored, Sound] public string BuyInteractVoice = "";
}
