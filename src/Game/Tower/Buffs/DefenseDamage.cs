namespace Script.UI.BabelTowers;

/// <summary>
/// A shield. The parameters are the seconds between refills and the hits that it absorbs; its template has a child for each of them.
/// </summary>
public sealed class DefenseDamage(int releaser, Player attacher, BabelBuffCfg cfg) : Buff(releaser, attacher, cfg)
{
    SceneObject _buffPrefab = null!;
    int _leftTimes, _wholeSeconds;
    float _seconds;

    public override void Attach()
    {
        base.Attach();
        _buffPrefab = CreateEffect();
        _buffPrefab.IsActive = true;
        Refill();
        Attacher.SetCanBeHurt(false);
    }

    public override void Advance(float seconds)
    {
        _seconds += seconds;
        if (_seconds < 1) return;
        _seconds--;
        int period = Cfg.Parameters[0];
        BabelTower.Current.BabelUI.UpdateOrnamentsCoolDown((period - ++_wholeSeconds) / (float)period);
        if (_wholeSeconds >= period) Refill();
    }

    public override void Trigger()
    {
        Attacher.SetCanBeHurt(_leftTimes <= 0);
        if (_leftTimes <= 0) return;
        _leftTimes--;
        _buffPrefab.Children.FirstOrDefault(pip => pip.IsActive)?.IsActive = false;
        BabelTower.Current.Effects.Play("block", Attacher.Position);
    }

    public override void Detach()
    {
        base.Detach();
        _buffPrefab.Destroy();
        Attacher.SetCanBeHurt(true);
        BabelTower.Current.BabelUI.UpdateOrnamentsCoolDown(0);
    }

    void Refill()
    {
        (_leftTimes, _wholeSeconds) = (Cfg.Parameters[1], 0);
        for (int i = 0; i < _buffPrefab.ChildCount; i++) _buffPrefab.Child(i).IsActive = true;
    }
}
