namespace Kelvarin.Game;

/// <summary>A button that earns post money, and then counts down until it can be used again.</summary>
public sealed partial class SignInButton : AssetNodeWidget
{
    [Stored] Label _coolTime, _reward;
    [Stored] SceneObject _useable;

    readonly TimerValueRef _countDown = new();
    Button _button = null!;

    BuyCfg Cfg => Helper.getCfg<BuyCfg>(AssetRoot);

    /// <param name="rewardNum">Post money.</param>
    public void Initialize(int rewardNum, Action onClick)
    {
        _button = Get<Button>()!;
        _reward.Text = string.Format(Cfg.SignRewardFmt, rewardNum);
        _button.Clicked.Add(onClick);
    }

    /// <param name="time">The server time from which it can be used.</param>
    public void Refresh(int time)
    {
        _countDown.Stop();
        int left = time - Gate.ServerTime;
        _button.Interactable = left <= 0;
        _useable.IsActive = left <= 0;
        _coolTime.Object.IsActive = left > 0;
        if (left <= 0) return;
        _coolTime.Text = CoolTimeText(TimeSpan.FromSeconds(left));
        this.AddTimer(1, () => Refresh(time), valueRef: _countDown);
    }

    /// <summary>The largest unit only; whole days aren't shown.</summary>
    string CoolTimeText(TimeSpan left)
    {
        var texts = Helper.getCfg<StringCfg>(AssetRoot);
        if (left.Hours != 0) return string.Format(Cfg.CoolTimeFmt, left.Hours, texts.Hour);
        return left.Minutes != 0
            ? string.Format(Cfg.CoolTimeFmt, left.Minutes, texts.Minute)
            : string.Format(Cfg.CoolTimeFmt, left.Seconds, texts.Second);
    }

    protected override void OnDisable() => _countDown.Stop();
}
