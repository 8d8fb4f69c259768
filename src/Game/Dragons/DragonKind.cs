namespace Kelvarin.Game;

/// <summary>What the logged-in player's tables say about a dragon.</summary>
public static class DragonKind
{
    extension(Dragon dragon)
    {
        public DragonCfg Cfg => Player.Current.Cfg<DragonCfgs>()[dragon.CfgId]!;

        /// <summary>Whether its kind has no further evolution.</summary>
        public bool IsEvolved() => dragon.Cfg.EvoId == 0;
    }
}
