namespace Script.UI.BabelTowers;

/// <summary>Draws a sprite with the tower's hit material for a moment.</summary>
sealed class HitFlash(SpriteRenderer sprite)
{
    const float _seconds = 0.03f;

    readonly Material? _defMat = sprite.Material;
    float _secondsLeft;
    bool _isShown;

    public void Show()
    {
        var tower = BabelTower.Current;
        sprite.Material = tower.GetMaterial(tower.BabelTowerCfgs.BeAttackMat);
        (_secondsLeft, _isShown) = (_seconds, true);
    }

    /// <summary>Counts after the test, so that even the longest frame shows the flash once.</summary>
    public void Advance(float seconds)
    {
        if (_isShown && _secondsLeft <= 0) Hide();
        _secondsLeft -= seconds;
    }

    public void Hide() => (sprite.Material, _isShown) = (_defMat, false);
}
