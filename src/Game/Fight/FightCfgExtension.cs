namespace Kelvarin.Game;

/// <summary>How a fighter of a model begins its fight. Both fail for a model that the table doesn't know.</summary>
public static class FightCfgExtension
{
    /// <summary>A monster stays where it is.</summary>
    public static ModelFightInfo InitDragonActor(this FightCfg cfg, SceneObject dragon, string model) => cfg[model];

    /// <summary>The player's dragon takes its place below its parent, the camera.</summary>
    public static ModelFightInfo InitPlayerActor(this FightCfg cfg, SceneObject dragon, string model)
    {
        var info = cfg[model];
        (dragon.Transform.LocalPosition, dragon.Transform.LocalAngles) = (info.Position, info.Rotation);
        return info;
    }
}
