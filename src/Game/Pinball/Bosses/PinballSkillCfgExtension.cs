namespace Kelvarin.Game.Pinball;

/// <summary>Carries out a boss's skill in the running round.</summary>
public static class PinballSkillCfgExtension
{
    /// <summary>Adds a buff to each flipper or ball that the skill affects. Flippers can't be scaled.</summary>
    public static void Apply(this PinballSkillCfg skill)
    {
        var round = Manager.Instance!;
        switch (skill)
        {
            case FlipperParalysis { Pos: var side }:
                if (side is FlipperPos.Left or FlipperPos.Both) round.LeftFlipper.Object.Add<FlipperParalysisBuff>().Initialize(skill);
                if (side is FlipperPos.Right or FlipperPos.Both) round.RightFlipper.Object.Add<FlipperParalysisBuff>().Initialize(skill);
                break;
            case ScaleModify { Target: SKillTargetType.Ball }:
                foreach (var ball in round.Balls) ball.Object.Add<ScaleModifyBuff>().Initialize(skill);
                break;
        }
    }
}
