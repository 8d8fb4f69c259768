namespace Kelvarin.Game;

/// <summary>What the logged-in player's tables say about a dragon.</summary>
public static class DragonKind
{
    extension(Dragon dragon)
    {
        public DragonCfg Cfg => Player.Current.Cfg<DragonCfgs>()[dragon.CfgId]!;

        /// <summary>The name that the player gave the dragon, or else that of its kind.</summary>
        public string DisplayName => string.IsNullOrWhiteSpace(dragon.Name) ? dragon.Cfg.Name : dragon.Name;

        /// <summary>Whether its kind has no further evolution.</summary>
        public bool IsEvolved() => dragon.Cfg.EvoId == 0;
    }
}
