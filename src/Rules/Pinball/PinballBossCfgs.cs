using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class PinballBossCfg
{
    [Stored] public int Id;
    [Stored, Template] public string Model = "";
    [Stored] public Vector3 Rotation;
    [Stored] public Vector3 Scale;

    /// <summary>The number of hits that beat it.</summary>
    [Stored] public int Health;
    [Stored] public int Reward;
    [Stored] public int SkillId;

    /// <summary>Seconds from one lit altar to the next; the skill comes with the last.</summary>
    [Stored] public int FireInterval;
    [Stored, Sound] public string Music = "";
    [Stored] public string Describe = "";
    [Stored, Sprite] public string Head = "";

    /// <summary>Shown from half of its health on.</summary>
    [Stored, Sprite] public string AngryHead = "";

    /// <summary>Triggers of its animator.</summary>
    [Stored] public string AttackAction = "";

    /// <summary>Triggers of its animator.</summary>
    [Stored] public string BeHitAction = "";
}

public sealed partial class PinballBossCfgs : ScriptIdCfg<PinballBossCfg>;
