/*
 * Runs the display of one turn's time, from Start until Stop or the next Start. Start stores the
 * battle and the turn's settings, and OnFrame then reads the seconds left from that battle, so the
 * clock keeps no time of its own. The ring shrinks in both players' turns, but the colour warning
 * and the countdown appear only in the viewer's.
 */
namespace Kelvarin.Game;

/// <summary>Shows whose turn it is and how much of it is left, and warns the viewer in the last seconds.</summary>
public sealed partial class TurnClock : Component
{
    const float ShineTime = 0.1f, PulseTime = 0.2f, PulseScale = 1.5f;

    /// <summary>The ring around the end-turn button.</summary>
    [Stored] Image _turnTimer;

    /// <summary>The button's pointer, which is turned towards the player whose turn it is.</summary>
    [Stored] RectTransform _endTrun;
    [Stored] Image _tag;
    [Stored] Label _text;
    [Stored] RectTransform _turnCountDown;
    [Stored] Label _turnLeftSeconds;

    BattleRenderer? _battle;
    CardBattleCfg _cfg = null!;
    int _duration, _shownSeconds;
    bool _isOwnTurn, _hasShone;

    public void Start(BattleRenderer battle, int duration, bool isOwnTurn)
    {
        // Ends the tweens of the previous turn first, as a running shine would go on to overwrite
        // the colour set below.
        Stop();
        (_battle, _cfg) = (battle, CardBattleManager.Current.CardBatCfg);
        (_duration, _isOwnTurn, _hasShone, _shownSeconds) = (Math.Max(1, duration), isOwnTurn, false, 0);
        int side = isOwnTurn ? 0 : 1;
        _turnTimer.Color = _tag.Color = _cfg.RoundColor[side];
        _endTrun.Object.IsActive = _tag.Object.IsActive = true;
        _endTrun.LocalAngles = _cfg.RoundRotation[side];
        _text.Text = _cfg.RoundText[side];
        OnFrame();
    }

    public void Stop()
    {
        // Without a battle OnFrame returns at once, so the ring stays empty.
        _battle = null;
        _turnTimer.KillTweens();
        _turnTimer.FillAmount = 0;
        _turnCountDown.KillTweens();
        _turnCountDown.Object.IsActive = false;
    }

    protected override void OnFrame()
    {
        if (_battle is null) return;
        float left = _battle.SecondsLeft;
        _turnTimer.FillAmount = left / _duration;
        if (!_isOwnTurn) return;
        if (left <= _cfg.RoundShineColorTime && !_hasShone) Shine();
        // Rounds up, so 2.3 seconds left shows 3, and 0 is reached only when time is up. Comparing
        // with _shownSeconds starts one pulse per number, not one per frame.
        int seconds = (int)MathF.Ceiling(left);
        if (seconds > 0 && seconds <= _cfg.RoundCountDownTime && seconds != _shownSeconds) Count(seconds);
    }

    void Shine()
    {
        _hasShone = true;
        var warning = _cfg.RoundColor[^1];
        // Sets the warning colour at the end, so the ring keeps it whichever colour the last swing
        // finished on.
        _turnTimer.ColorTo(warning, ShineTime).BackAndForth(_cfg.RoundShineTimes).OnComplete(() => _turnTimer.Color = warning);
    }

    void Count(int seconds)
    {
        _shownSeconds = seconds;
        _turnLeftSeconds.Text = seconds.ToString();
        _turnCountDown.Object.IsActive = true;
        _turnCountDown.KillTweens();
        // A pulse cut short would leave the number enlarged, so the scale is reset before the
        // next.
        _turnCountDown.LocalScale = Vector3.One;
        _turnCountDown.ScaleTo(PulseScale, PulseTime).BackAndForth(2);
    }
}
