namespace Kelvarin.Game;

/// <summary>
/// A place on one wallpaper, active only while that wallpaper is shown. It is a child of the layer that it is drawn on and moves with it.
/// </summary>
public partial class WallpaperSpot : AssetNodeWidget
{
    /// <summary>The wallpaper's <see cref="WallpaperCfg.Background"/>; empty for all that aren't clickable.</summary>
    [Stored] string _wallpaper = "";

    /// <summary>The tap area of <see cref="InteractablePanel"/> that moves here; null for a decoration.</summary>
    [Stored] RectTransform? _area;
    [Stored, Sprite] string _light = "";
    [Stored, Sound] string _sound = "";

    /// <summary>The thing drawn here, lit up.</summary>
    public Sprite Light => _light.LoadSprite(AssetRoot);

    /// <summary>Shows the spot and gives it its tap area if it belongs to this wallpaper, and hides it otherwise.</summary>
    public void Refresh(WallpaperCfg wallpaper)
    {
        bool belongs = _wallpaper == "" ? !wallpaper.Clickable : _wallpaper == wallpaper.Background;
        // The walking teacher would stick out from behind the animated character.
        Object.IsActive = belongs && (wallpaper.Clickable || string.IsNullOrWhiteSpace(wallpaper.CharacterModel));
        if (!belongs || _area is null || _area.Object.Parent == Object) return;
        // A running effect still shows the previous wallpaper's picture.
        _area.Object.GetInChildren<RoomEffect>()?.Stop();
        _area.Object.SetParent(Object);
    }

    public void PlaySound() => AudioManager.PlayNoWait(AudioChannelType.Foreground, _sound);
}
