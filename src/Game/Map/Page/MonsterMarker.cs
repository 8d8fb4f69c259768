using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>A monster on the map page, with its level and the reward that it may leave.</summary>
public sealed partial class MonsterMarker : AssetNodeWidget, IRecyclable, IContentValidator
{
    enum Look { Far, InReach, Travelling }

    /// <summary>The round window of the pin, above its tip.</summary>
    const float WindowHeight = 100, WindowRadius = 74;

    /// <summary>The reward's mark, which leaves the window.</summary>
    const float BadgeRadius = 34;

    /// <summary>The distance between two markers at which both can be seen and picked.</summary>
    internal const float Room = 160;

    const float ReachScale = 1.12f;

    /// <summary>Shares of the remaining way by which a marker moves aside in a second, as an exponent.</summary>
    const float Haste = 9;

    /// <summary>Seconds in which it grows, beyond its size at first, and the delay between two markers.</summary>
    const float GrowTime = 0.32f, GrowDelay = 0.09f;

    /// <summary>By <see cref="Look"/>.</summary>
    [Stored] Sprite[] _pins = [];
    [Stored] Image _pin, _face, _reward;
    [Stored] Label _level;
    [Stored] SceneObject _badge;

    /// <summary>By the number in the message; the first is no reward.</summary>
    [Stored] Sprite?[] _rewards = [];

    float _growth, _scale, _age;
    Vector2? _shift;

    internal int Id { get; private set; }
    internal LngLat Place { get; private set; }
    internal WorldPoint Point { get; private set; }

    /// <summary>Metres from the player.</summary>
    internal double Distance { get; private set; }

    internal bool IsInReach { get; private set; }

    /// <summary>Where the pin's tip is drawn.</summary>
    internal Vector2 Tip => Rect.AnchoredPosition;

    RectTransform Rect => Object.Rect!;

    public IEnumerable<string> Validate()
    {
        if (_pins.Length != 3) yield return "_pins needs a picture for far, near and travelling";
    }

    /// <param name="order">The markers appear in this order, from 0.</param>
    internal void Display(Target target, int order)
    {
        (_age, _shift) = (-GrowDelay * order, null);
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
        _growth = look == Look.InReach ? ReachScale : 1;
    }

    /// <param name="shift">How far it should stand beside its place, to which it moves smoothly.</param>
    internal void MoveTo(Vector2 point, Vector2 shift, float size, float seconds)
    {
        _shift = _shift is { } former ? Vector2.Lerp(former, shift, 1 - MathF.Exp(-Haste * seconds)) : shift;
        Rect.AnchoredPosition = point + _shift.Value;
        _scale = _growth * size;
        _age = Math.Min(_age + seconds, GrowTime);
        Rect.LocalScale = new(_scale * SizeAt(Math.Max(_age, 0) / GrowTime));
    }

    /// <summary>Overshoots by a tenth.</summary>
    static float SizeAt(float share)
    {
        const float overshoot = 1.7f;
        float rest = share - 1;
        return 1 + rest * rest * ((overshoot + 1) * rest + overshoot);
    }

    /// <summary>Whether a point of the view is on the marker.</summary>
    internal bool IsHit(Vector2 point)
    {
        var place = (point - Rect.AnchoredPosition) / _scale;
        return Vector2.Distance(place, new(0, WindowHeight)) < WindowRadius
            || (_badge.IsActive && Vector2.Distance(place, _badge.Rect!.AnchoredPosition) < BadgeRadius);
    }

    public void Recycle()
    {
        Object.IsActive = false;
        Object.SetParent(null);
    }

    public void Dispose() => Object.Destroy();
}
