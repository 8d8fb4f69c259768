namespace Kelvarin.Game;

/// <summary>A trip to a monster that is out of reach: its price, the count-down, and the fight at its end.</summary>
public sealed partial class MapRoamPanel : Component
{
    enum ButtonType { Cancel, Fight }

    [Stored] MapManager _mapManager;
    [Stored] MesssagePanel _messsagePanel;
    [Stored] Button _cancelButton;
    [Stored] Label _descText, _timeText;

    /// <summary>Highlights the panel at the end of the trip.</summary>
    [Stored] SceneObject _arrived;

    ButtonType _buttonType;

    static Map Map => Player.Current.Map;
    MapCfg Cfg => _mapManager.MapCfg;

    protected override void OnCreate() => _cancelButton.Clicked.Add(OnClick);

    /// <summary>Called when a monster out of reach was tapped. One that has been reached is fought, and a trip isn't paid twice.</summary>
    public void RepConfirmRoam(int monsterId, float distance)
    {
        if (monsterId == Map.Info!.CurrentTarget)
        {
            if (_buttonType == ButtonType.Fight) OnClick();
            return;
        }
        if (_mapManager.CheckLocationPermission()) ShowRoamBox(monsterId, (int)distance);
    }

    /// <summary>Offers the trip.</summary>
    /// <param name="distance">Metres.</param>
    public void ShowRoamBox(int monsterId, int distance)
    {
        var (time, price) = (Cfg.GetRoamTime(distance), Cfg.GetRoamPrice(distance));
        _messsagePanel.DisplayRoamBox(time, price, () => ConfirmedRoam(monsterId, Gate.ServerTime + time, price, distance));
    }

    void ConfirmedRoam(int monsterId, int endTime, int price, int distance)
    {
        var player = Player.Current;
        if (player.Gold < price) return;
        player.ModifyGold(-price);
        _mapManager.ConfirmedRoaming(monsterId, endTime, distance);
        ShowRoamingTimer(endTime);
    }

    /// <summary>Shows the panel with the time that is left; the trip may be over already.</summary>
    public void ShowRoamingTimer(int endTime)
    {
        Object.IsActive = true;
        StopRoutines();
        SetButton(ButtonType.Cancel, Cfg.RoamingText, Cfg.RoamCancelBtnText);
        Run(CountDown(endTime));
    }

    IEnumerator<Wait> CountDown(int endTime)
    {
        for (int left = endTime - Gate.ServerTime; left > 0; left = endTime - Gate.ServerTime)
        {
            ShowTime(left);
            yield return Wait.Seconds(1);
        }
        ShowTime(0);
        SetButton(ButtonType.Fight, Cfg.RoamOverText, Cfg.RoamEnterBattleText);
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_notice");
    }

    void ShowTime(int seconds) => _timeText.Text = FormatTime(seconds);

    public static string FormatTime(int seconds) => $"{seconds / 60}:{seconds % 60:D2}";

    void SetButton(ButtonType type, string description, string text)
    {
        _buttonType = type;
        _descText.Text = description;
        _cancelButton.SetText(text);
        _arrived.IsActive = type == ButtonType.Fight;
    }

    void OnClick()
    {
        if (_buttonType == ButtonType.Fight)
        {
            _mapManager.BeginFight(Map.Info!.CurrentTarget);
            return;
        }
        _mapManager.CancelRoaming();
        Object.IsActive = false;
    }
}
