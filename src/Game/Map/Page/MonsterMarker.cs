using System.Numerics;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>A monster on the map page, with its level and the reward that it may leave.</summary>
public sealed partial class MonsterMarker : AssetNodeWidget, IRecyclable, IContentValidator
{
    enum Look { Far, InReach, Travelling }

    /// <summary>The round window of the pin, above its tip.</summary>
    const float WindowHeight = 100, WindowRadius = 74;

    const float ReachScale = 1.12f;

    /// <summary>By <see cref="Look"/>.</summary>
    [Stored] Sprite[] _pins = [];
    [Stored] Image _pin, _face, _reward;
    [Stored] Label _level;
    [Stored] SceneObject _badge;

    /// <summary>By the number in the message; the first is no reward.</summary>
    [Stored] Sprite?[] _rewards = [];

    internal int Id { get; private set; }
    internal LngLat Place { get; private set; }
    internal WorldPoint Point { get; private set; }

    /// <summary>Metres from the player.</summary>
    internal double Distance { get; private set; }

    internal bool IsInReach { get; private set; }

    RectTransform Rect => Object.Rect!;

    public IEnumerable<string> Validate()
    {
        if (_pins.Length != 3) yield return "_pins needs a picture for far, near and travelling";
    }

    internal void Display(Target target)
    {
        (Id, Place, Point) = (target.Id, target.Pos, WorldPoint.Of(target.Pos));
        _face.Sprite = target.Icon.LoadSprite(AssetRoot);
        _level.Text = string.Format(Helper.getCfg<StringCfg>(AssetRoot).Level, target.Level);
        var reward = _rewards.ElementAtOrDefault(target.Reward);
        _badge.IsActive = reward is not null;
        _reward.Sprite = reward;
    }

    internal void Update(LngLat player, int fightRange, bool isTravelling)
    {
        Distance = MapDistance.Between(player, Place);
        IsInReach = Distance < fightRange;
        var look = IsInReach ? Look.InReach : isTravelling ? Look.Travelling : Look.Far;
        _pin.Sprite = _pins[(int)look];
        Rect.LocalScale = new(look == Look.InReach ? ReachScale : 1);
    }

    internal void MoveTo(Vector2 point) => Rect.AnchoredPosition = point;

    /// <summary>Whether a point of the view is on the marker.</summary>
    internal bool IsHit(Vector2 point)
    {
        var way = (point - Rect.AnchoredPosition) / Rect.LocalScale.X - new Vector2(0, WindowHeight);
        return way.Length() < WindowRadius;
    }

    public void Recycle()
    {
        Object.IsActive = false;
        Object.SetParent(null);
    }

    public void Dispose() => Object.Destroy();
}
