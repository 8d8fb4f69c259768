using NetMsg.Wallpaper;

namespace Kelvarin.Game;

/// <summary>One card of the <see cref="ThemePanel"/>. The whole card is a toggle that applies its theme.</summary>
public partial class ThemeItem : AssetNodeWidget
{
    [Stored] Toggle _toggle;
    [Stored] Label _themeName;
    [Stored] Image _bkg;

    ThemeCfg _cfg = null!;

    public void Initialize(ToggleGroup group)
    {
        _toggle.Group = group;
        _toggle.ValueChanged.Add(OnSelectStateChanged);
    }

    public void Display(ThemeCfg cfg, bool isOn)
    {
        _cfg = cfg;
        Object.Name = $"Theme{cfg.Id}";
        _themeName.Text = cfg.ThemeName;
        _bkg.Sprite = cfg.ThemeIcon.LoadSprite(AssetRoot);
        _toggle.SetWithoutNotify(isOn);
    }

    /// <summary>Re-skins the phone at once. The theme's wallpaper follows if the player has unlocked it.</summary>
    public async void OnSelectStateChanged(bool isOn)
    {
        if (!isOn) return;
        var theme = _cfg;
        var player = Player.Current;
        foreach (var element in HomePage.Instance?.Object.GetAllInChildren<IThemeElement>() ?? []) element.RefreshTheme(theme.Id);

        // Not scoped with While: the theme must be stored even if this card is gone by then.
        var result = await player.Wallpaper.ActiveWallpaperAsync(theme.WallpaperId);
        if (result == ChangeWallpaperResult.Success) HomePage.Instance?.ChangeWallpaper(theme.WallpaperId);
        player.Setting.SetTheme(theme.Id);
    }
}
