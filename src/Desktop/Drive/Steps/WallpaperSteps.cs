/*
 * Polls the player's wallpaper ID first and, only while the wallpaper app is visible, also the
 * card that its toggle group has active.
 */
using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Drive;

sealed class WallpaperSteps
{
    [Step("expect wallpaper ID", "until this is the player's wallpaper and, if the wallpaper app is open, its selected card")]
    public Condition IsWallpaper(int id) => () =>
    {
        int? current = Player.Instance?.Wallpaper.WallpaperId;
        if (current != id) return $"the wallpaper is {current}";
        if (WallpaperManager.Instance is not { IsVisible: true } window) return null;
        // The card's name is that of the toggle's parent; ID 3 expects Wallpaper3.
        string? selected = window.Object.GetInChildren<ToggleGroup>()?.Active?.Object.Parent?.Name;
        return selected == $"Wallpaper{id}" ? null : $"the selected card is {selected ?? "none"}";
    };
}
