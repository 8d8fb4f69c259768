using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class PhoneCfg
{
    [Stored] public string Help = "";
    [Stored, Sound] public string CallOut = "";
    [Stored, Sound] public string Off = "";
    [Stored, Sound] public string NullNumber = "";
    [Stored, Sound] public string CallIn = "";
    [Stored, Sound] public string ChatCallIn = "";
    [Stored] public string PleseChose = "";
    [Stored] public string PleseWaitAsk = "";
    [Stored] public string PleseWaitAnswer = "";
    [Stored] public int PlayerNumLen;

    /// <summary>Seconds of a turn in the quiz's quick round.</summary>
    [Stored] public float LightningRoundInterval;

    /// <summary>Turns until the quick round ends.</summary>
    [Stored] public float LightningRoundTimes;
    [Stored, Sprite] public string MissedIcon = "";
    [Stored, Sprite] public string CallOutIcon = "";
    [Stored, Sprite] public string CallInIco = "";
    [Stored] public Color FixedLayerColor;
    [Stored] public string OnLine = "";
    [Stored] public string OffLine = "";
    [Stored] public string CallingIn = "";
    [Stored] public string InCall = "";
    [Stored] public string Calling = "";
    [Stored] public string NoAnswer = "";
}
