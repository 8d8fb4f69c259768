namespace Kelvarin.Game;

/// <summary>Gives its image the theme's bar for a text on the wallpaper.</summary>
public partial class TipBar : Widget, IThemeElement, INotifierEventListener
{
    public NotifierEventType AttentionEvents => NotifierEventType.RefreshTheme;

    protected override void OnWake()
    {
        base.OnWake();
        if (Player.Instance is { Setting.ThemeId: > 0 and var theme }) RefreshTheme(theme);
    }

    public void RefreshTheme(int themeId) =>
        Get<Image>()!.Sprite = Helper.getCfg<ThemeCfgs>(AssetRoot)[themeId]!.TipBar.LoadSprite(AssetRoot);

    public void DispatchEvent(NotifierEvent e)
    {
        if (e is RefreshThemeEvent theme) RefreshTheme(theme.Theme);
    }
}
