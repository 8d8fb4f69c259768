using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class ModelFightInfo
{
    [Stored] public Vector3 Position;

    /// <summary>Degrees about each axis.</summary>
    [Stored] public Vector3 Rotation;
    [Stored] public Color Flash;
}

/// <summary>The fight in first person.</summary>
public sealed partial class FightCfg
{
    /// <summary>Seconds.</summary>
    [Stored] public int Countdown;

    /// <summary>Seconds.</summary>
    [Stored] public int FightTime;
    [Stored] public int CautionStamina;
    [Stored] public int HpThreshold;
    [Stored] public float ElapseFinalValue;

    /// <summary>Values of the fighters' material.</summary>
    [Stored] public string ElapseProperty = "";

    /// <summary>Values of the fighters' material.</summary>
    [Stored] public string FlashProperty = "";
    [Stored] public float LaunchOffset;
    [Stored] public float Acceleration;
    [Stored] public float CheckOffset;
    [Stored] public float MonsterLanchOffset;

    /// <summary>Seconds.</summary>
    [Stored] public float FlashTime;
    [Stored, Template] public string Explosion = "";

    /// <summary>By element.</summary>
    [Stored, Template, AtLeast(4)] public string[] BattleExplosions = [];
    [Stored] public int SnipCheckFrame;
    [Stored] public float SnipCheckAngle;
    [Stored] public string SuccessMessage = "";
    [Stored] public string FailedMessage = "";
    [Stored] public string ExitConfirm = "";
    [Stored, Sprite] public string[] ExRewardIcon = [];
    [Stored, Sprite] public string JoyOpenTextImg = "";
    [Stored, Sprite] public string JoyCloseTextImg = "";
    [Stored, Sprite] public string ArOpenTextImg = "";
    [Stored, Sprite] public string ArCloseTextImg = "";
    [Stored] public Dictionary<AssociateSceneObject, ModelFightInfo> _posInfo = [];

    /// <summary>Where a fighter of that model stands, and the colour it flashes in.</summary>
    public ModelFightInfo this[string model] => _posInfo[new(model)];
}
