using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>One level of a room's activity reward: a battery that fills as people talk, and pays stamina once.</summary>
public sealed partial class ActivityRewardItem : AssetNodeWidget
{
    [Stored] Button _getButton;
    [Stored] Slider _progress;
    [Stored] Image _batteryFill;
    [Stored] Label _progressText, _levelText, _amountText;
    [Stored] SceneObject _readyMark, _claimedMark;

    RoomInfo _roomInfo = null!;
    int _level, _stamina;

    StringCfg Texts => Helper.getCfg<StringCfg>(AssetRoot);

    /// <summary>The level's bit in <see cref="RoomInfo.RewardRecord"/>.</summary>
    int Bit => 1 << _level;

    public void Initialize(int index)
    {
        _level = index + 1;
        _levelText.Text = $"Lv{_level}";
        _getButton.Clicked.Add(OnGetClick);
    }

    /// <param name="average">The activity reached.</param>
    public void Refresh(RoomInfo roomInfo, int average, ActivityRewardInfo reward) =>
        Refresh(roomInfo, average, reward.ActivityNum, reward.Stamina, roomInfo.RewardRecord[Bit]);

    /// <param name="average">The activity reached.</param>
    /// <param name="activenum">The activity needed.</param>
    /// <param name="power">The stamina paid.</param>
    /// <param name="geted">Whether it has been claimed.</param>
    public void Refresh(RoomInfo roomInfo, int average, int activenum, int power, bool geted)
    {
        (_roomInfo, _stamina) = (roomInfo, power);
        _amountText.Text = $"+{power}";
        _progressText.Text = $"{Math.Min(average, activenum)}/{activenum}";
        _progress.Value = _batteryFill.FillAmount = Math.Min(1, (float)average / activenum);
        ShowState(isReady: average >= activenum && !geted, geted);
    }

    void ShowState(bool isReady, bool isClaimed)
    {
        _getButton.Interactable = _readyMark.IsActive = isReady;
        (_getButton.Object.IsActive, _claimedMark.IsActive) = (!isClaimed, isClaimed);
    }

    async void OnGetClick()
    {
        var (player, texts) = (Player.Current, Texts);
        if (!player.HasRoomFor(new(NetMsg.Player.RewardType.Stamina, [], _stamina)))
        {
            _ = SimpleMsgBox.Instance.DisplayCaution(texts.BatteryFullTip);
            return;
        }
        var (room, stamina) = (_roomInfo, _stamina);
        var reply = await player.Chat.GetActivityRewardAsync(room.RoomId, _level);
        if (reply.Result != GetActivityRewardR.Success)
        {
            _ = SimpleMsgBox.Instance.DisplayCaution(RefusalOf(reply.Result, texts, isOwner: room.Owner == player.PlayerId));
            return;
        }
        room.RewardRecord = new(room.RewardRecord.Data | Bit);
        player.ModifyStamina(stamina);
        if (!IsDestroyed && room == _roomInfo) ShowState(isReady: false, isClaimed: true);
        SimpleMsgBox.Instance.DisplayRwd(MsgBoxRwdType.BatteryRwd, stamina);
    }

    static string RefusalOf(GetActivityRewardR result, StringCfg texts, bool isOwner) => result switch
    {
        // Only members get here, so the room must have been deleted.
        GetActivityRewardR.NotMember => texts.JRInvalid,
        GetActivityRewardR.Again => texts.GetAgain,
        _ => isOwner ? texts.HostNoReward : texts.NoReward,
    };
}
