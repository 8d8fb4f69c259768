namespace Kelvarin.Game.Fight;

// Aiming by gyroscope or joystick, and the camera's picture in the background. The choices are kept in the player's settings.
public sealed partial class FightManager
{
    [Stored] Camera _camera;

    /// <summary>Fills the screen below all other controls. A tap fires.</summary>
    [Stored] Button _screenClick;
    [Stored] Toggle _arToggle, _joyToggle;
    [Stored] Image _arStateImg, _joyStateImg;
    [Stored] Button _sensitivityButton;
    [Stored] Slider _sensitivitySlider;
    [Stored] GyroController _gyroController;
    [Stored] VirtualJoystick _virtualJoystick;
    [Stored] FightMessageBox _messageBox;

    /// <summary>The dragon fires on both, in either mode.</summary>
    Signal _JoyClickEvent = null!, _gyroClickEvent = null!;

    static PlayerPersistent Settings => Player.Current.Persistent;

    float Sensitivity
    {
        get => _joyToggle.IsOn ? Settings.JoyStickSpeed : Settings.GyroSpeed;
        set
        {
            if (_joyToggle.IsOn) Settings.JoyStickSpeed = value;
            else Settings.GyroSpeed = value;
        }
    }

    void InitializeControls()
    {
        // One thumb turns the view, the other fires.
        World.Input.MultiTouch = true;
        CheckArSupport();
        _arToggle.ValueChanged.Add(OnArSwitchChange);
        _joyToggle.ValueChanged.Add(OnJoyStickToggleChange);
        _sensitivitySlider.Object.IsActive = false;
        _sensitivityButton.Clicked.Add(OnSpeedSliderClick);
        _sensitivitySlider.ValueChanged.Add(OnSpeedSliderChange);
        // Who goes on fighting has finished with the slider, which keeps the mouse from aiming.
        _screenClick.Clicked.Add(() => _sensitivitySlider.Object.IsActive = false);
        KeyHint.Show(_returnButton.Object, "Esc");
    }

    /// <summary>The mouse aims only while a click in the middle of the screen would fire, so never below a box or an explanation.</summary>
    protected override void OnFrame() =>
        World.Input.IsMouseCaptured = IsInPlay && !_joyToggle.IsOn && !_sensitivitySlider.Object.IsActive && KeyFocus.Reaches(_screenClick);

    void CheckArSupport()
    {
        bool hasGyroscope = World.Input.Gyroscope.IsSupported;
        _arToggle.Interactable = hasGyroscope;
        _joyToggle.Interactable = true;
        OnArSwitchChange(hasGyroscope && Settings.ArState);
        OnJoyStickToggleChange(Settings.JoyStickState);
    }

    void OnArSwitchChange(bool isOn)
    {
        if (isOn && !Loader.Instance!.OpenAr())
        {
            FlyTip.Refuse("没有找到摄像头");
            isOn = false;
        }
        if (!isOn) Loader.Instance!.CloseAr();
        _arToggle.SetWithoutNotify(isOn);
        _arStateImg.Sprite = (isOn ? FightCfg.ArOpenTextImg : FightCfg.ArCloseTextImg).LoadSprite(AssetRoot);
        Settings.ArState = isOn;
    }

    void OnJoyStickToggleChange(bool isOn)
    {
        _joyToggle.SetWithoutNotify(isOn);
        _joyStateImg.Sprite = (isOn ? FightCfg.JoyOpenTextImg : FightCfg.JoyCloseTextImg).LoadSprite(AssetRoot);
        (_JoyClickEvent, _gyroClickEvent) = (_virtualJoystick.OnClick, _screenClick.Clicked);
        _virtualJoystick.Interactable = isOn;
        _virtualJoystick.Object.IsActive = isOn;
        _gyroController.IsEnabled = !isOn;
        _hintText.Text = isOn ? "推动摇杆瞄准，松开就会吐息" : "移动鼠标瞄准，点一下或按空格吐息";
        Settings.JoyStickState = isOn;
        _sensitivitySlider.SetWithoutNotify(Sensitivity);
        if (isOn && Settings.OpenJoyStickHint) _messageBox.DisplayJoyOpenExplain(() => OnJoyStickToggleChange(false));
    }

    void OnSpeedSliderClick()
    {
        _sensitivitySlider.Object.IsActive = !_sensitivitySlider.Object.IsActive;
        _sensitivitySlider.SetWithoutNotify(Sensitivity);
    }

    void OnSpeedSliderChange(float speed) => Sensitivity = speed;
}
