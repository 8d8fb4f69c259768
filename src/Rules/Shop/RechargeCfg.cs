using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class RechargeCfg
{
    [Stored, Video] public string Video = "";
    [Stored] public Emotion[] StartEmotions = [];
    [Stored] public Emotion[] ClickEmotions = [];
    [Stored] public string PreviewDesc = "";

    /// <summary>In the order of the page.</summary>
    [Stored] public int[] PayCfgIds = [];
}
