using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum BubbleType { ChikenOne, ChikenTwo, ChikenTree, End }

public sealed partial class SocialConfig
{
    [Stored, Template] public string BubbleName = "";
    [Stored] public BubbleType Type;
}

/// <summary>The square, where short messages float by on bubbles.</summary>
public sealed partial class SocialCfg
{
    [Stored, Sound] public string ClickAudio = "";
    [Stored, AtLeast(3)] public SocialConfig[] SocialBubble = [];

    /// <summary>The rows on which bubbles float.</summary>
    [Stored, AtLeast(1)] public float[] PointY = [];
    [Stored] public float PointXMin;
    [Stored] public float PointXMax;
    [Stored] public int CacheCountMax;

    /// <summary>Seconds.</summary>
    [Stored] public float RefreshInterval;
}
