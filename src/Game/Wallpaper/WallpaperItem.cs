namespace Kelvarin.Game;

public enum WallpaperState { Lock, Normal, Active }

/// <summary>One card in the wallpaper app's list. The whole card is a toggle that activates its wallpaper.</summary>
public partial class WallpaperItem : AssetNodeWidget
{
    static readonly Color InactiveTint = Color.Parse("#C4C4C4");

    [Stored] Image _wallPaper, _lockImg, _bannerImage;
    [Stored] Toggle _toggle;
    [Stored] SceneObject _activeTextObj;
    [Stored] Label _nameText, _effectText;

    WallpaperManager _manager = null!;
    Color _bannDefaultColor;
    int _id;

    public void Initialize(WallpaperManager manager, ToggleGroup group)
    {
        _manager = manager;
        _bannDefaultColor = _bannerImage.Color;
        _toggle.Group = group;
        _toggle.ValueChanged.Add(OnActiveWallpaper);
    }

    /// <summary>Sets everything that the card shows, because cards are reused. Sends no request.</summary>
    public void Display(int id, WallpaperState state)
    {
        var wallpaper = _manager.WallpaperCfg[id]!;
        bool isLocked = state == WallpaperState.Lock;
        bool isActive = state == WallpaperState.Active;

        _id = id;
        Object.Name = $"Wallpaper{id}";
        _wallPaper.Sprite = wallpaper.Wallpaper.LoadSprite(_manager);
        _lockImg.Object.IsActive = isLocked;
        _toggle.Object.IsActive = !isLocked;
        _activeTextObj.IsActive = !isLocked;
        _nameText.Text = wallpaper.Name;
        _effectText.Text = isLocked ? string.Format(_manager.StrCfgs.WallpaperLock, wallpaper.Level) : wallpaper.Effect;
        _toggle.SetWithoutNotify(isActive);
        Highlight(isActive);
    }

    void OnActiveWallpaper(bool isOn)
    {
        Highlight(isOn);
        if (isOn) _manager.Activate(_id);
    }

    void Highlight(bool isOn)
    {
        _wallPaper.Color = isOn ? Color.White : InactiveTint;
        _bannerImage.Color = isOn ? _bannDefaultColor : _bannDefaultColor.WithAlpha(0);
    }
}
