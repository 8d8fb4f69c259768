namespace Kelvarin.Game;

/// <summary>
/// A wallpaper cut into sheets that lie one behind the other: the nearer one is, the further it moves when the pages turn.
/// </summary>
public partial class WallpaperLayers : Component
{
    /// <summary>Units that a sheet moves to each side; it is so much larger than the screen.</summary>
    const float MiddleWay = 12, FrontWay = 28;

    [Stored] Image _back, _middle, _front;
    [Stored] ScrollView _pages;

    /// <summary>Holds the sheets that are shown. The page would keep those of every wallpaper that it ever had.</summary>
    VirtualAssetRoot _assets = new();

    float _place = float.NaN;

    /// <param name="wallpaper">The name of the whole picture; its sheets are called after it.</param>
    public void Show(string wallpaper)
    {
        var assets = new VirtualAssetRoot();
        (_back.Sprite, _middle.Sprite, _front.Sprite) =
            ($"{wallpaper}_back".LoadSprite(assets), $"{wallpaper}_middle".LoadSprite(assets), $"{wallpaper}_front".LoadSprite(assets));
        AssetManager.Release(_assets);
        _assets = assets;
    }

    protected override void OnDestroy() => AssetManager.Release(_assets);

    protected override void OnLateFrame()
    {
        float place = 0.5f - Math.Clamp(_pages.HorizontalNormalizedPosition, -0.1f, 1.1f);
        if (place == _place) return;
        _place = place;
        _middle.RectTransform.AnchoredPosition = new(place * 2 * MiddleWay, 0);
        _front.RectTransform.AnchoredPosition = new(place * 2 * FrontWay, 0);
    }
}
