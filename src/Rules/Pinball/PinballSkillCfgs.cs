using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum FlipperPos { Left, Right, Both }

public enum SKillTargetType { Ball, LeftFlipper, RightFlipper, BothFlipper }

/// <summary>What a boss does to the player. The pinball table carries it out by kind.</summary>
public abstract partial class PinballSkillCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored, Sprite] public string[] SkillImgs = [];
    [Stored] public string[] SkillDescs = [];
    [Stored, Template] public string CastEffect = "";
    [Stored, Template] public string BuffEffect = "";
}

public sealed partial class FlipperParalysis : PinballSkillCfg
{
    [Stored] public FlipperPos Pos;

    /// <summary>Seconds.</summary>
    [Stored] public int Time;
}

public sealed partial class ScaleModify : PinballSkillCfg
{
    [Stored] public SKillTargetType Target;
    [Stored] public Vector3 Scale;

    /// <summary>Seconds.</summary>
    [Stored] public int Time;
}

public sealed partial class PinballSkillCfgs : ScriptIdCfg<PinballSkillCfg>;
