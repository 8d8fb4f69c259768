namespace Kelvarin.Game;

public static class DragonCfgExtension
{
    /// <summary>Shows the kind's app icon, in the player's theme, and its name.</summary>
    public static void ShowIn(this DragonCfg kind, Image icon, Label name, IAssetRoot root)
    {
        icon.Sprite = kind.CurThemeAppIcon.LoadSprite(root);
        name.Text = kind.Name;
    }
}
