namespace Kelvarin.Game;

/// <summary>Dresses itself for a theme. The home page asks its own parts; others listen to <see cref="RefreshThemeEvent"/>.</summary>
public interface IThemeElement
{
    void RefreshTheme(int themeId);
}
