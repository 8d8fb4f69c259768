namespace Kelvarin.Game;

/// <summary>Scales its object by the ratio of the screen size to the design size.</summary>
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
