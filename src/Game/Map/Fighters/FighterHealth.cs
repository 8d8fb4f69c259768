namespace Kelvarin.Game;

/// <summary>A fighter's health bar. It shows at a glance which dragon needs food before its next fight.</summary>
public sealed partial class FighterHealth : Component
{
    /// <summary>The share of the full health that a hard fight costs.</summary>
    const float HungryBelow = 0.35f;

    /// <summary>The share that the bar shows at least.</summary>
    const float Shortest = 0.1f;

    [Stored] Image _bar;
    [Stored] Sprite _enough, _low;
    [Stored] SceneObject _hungry;

    /// <param name="dragon">Null for an empty slot.</param>
    public void Show(Dragon? dragon)
    {
        float share = dragon is null ? 1 : (float)dragon.NowHp / dragon.HpMax;
        _hungry.IsActive = share < HungryBelow;
        _bar.Sprite = _hungry.IsActive ? _low : _enough;
        _bar.FillAmount = Math.Max(share, Shortest);
    }
}
