namespace Kelvarin.Game;

/// <summary>Makes its object as much larger as the screen is than the one that it was made for.</summary>
public partial class UIScaler : Component
{
    public enum MatchType { Height, Width }

    [Stored] Vector2 _referenceResolution = new(1080, 1920);
    [Stored] MatchType _matchType;

    protected override void OnWake()
    {
        float scale = _matchType == MatchType.Width
            ? CanvasHelper.ScreenWidth / _referenceResolution.X
            : CanvasHelper.ScreenHeight / _referenceResolution.Y;
        Transform.LocalScale = new(scale, scale, 1);
    }
}
