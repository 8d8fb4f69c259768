/*
 * Adds the texts of chat, contacts and rooms to StringCfg. A default here is more than a fallback:
 * where a field has no Slots, FormatChecks counts the placeholders in the default and expects the
 * same in the stored text. A field with an empty default therefore needs Slots if values go into
 * it. TextChecks reports whatever is still empty in the loaded table.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string Chat = "";
    [Stored] public string Moment = "";
    [Stored] public string Social = "";
    [Stored] public string TolvaneServer = "托尔万服务号";
    [Stored] public string MailList = "通信录";
    [Stored] public string FindFriend = "发现好友";
    [Stored] public string FindGroup = "发现群";
    [Stored] public string GroupSeting = "群设置";
    [Stored] public string InviteFriend = "邀请好友";
    [Stored] public string System = "系统消息";

    /// <summary>The friend's name.</summary>
    [Stored, Slots(1)] public string FriendChatTitle = "";

    /// <summary>The room's name and its number of members.</summary>
    [Stored, Slots(2)] public string RoomChatTitle = "";
    [Stored] public string IllustratedStgTitle = "";
    [Stored] public string JRFull = "当前app等级不足，可加入聊天室数量已达上限。";

    /// <summary>Follows <see cref="JRFull"/> and <see cref="AddLimit"/> while the chat app can be upgraded.</summary>
    [Stored] public string OrUpgradeChat = "";
    [Stored] public string JRInvalid = "房间不存在了";
    [Stored] public string NotFriend = "不是好友";
    [Stored] public string TargetInBlack = "对方在你的黑名单中";
    [Stored] public string InBlack = "你在对方黑名单中";
    /// <summary>
    /// The default sets two values, the invited friend and the group. With an empty default the
    /// ending Fmt would allow only one, and {1} would be reported.
    /// </summary>
    [Stored] public string SystemInviteJoinRoomFmt = "你邀请{0}加入群{1}";
    /// <summary>
    /// Here {0} is the one who invites, not the one invited.
    /// </summary>
    [Stored] public string SystemInvitedJoinRoomFmt = "{0}邀请你加入群{1}";
    [Stored] public string NotExists = "对方不存在";
    [Stored] public string ID = "我的ID号码:{0}";
    [Stored] public string DeleteFrien = "确定要删除该好友吗？";
    [Stored] public string InviteFriends = "邀请已发送";
    [Stored] public string InviteFailed = "邀请失败";
    [Stored] public string NotMember = "您不在这个群组，不能领取奖励";
    [Stored] public string GetAgain = "重复领取";
    [Stored] public string NoReward = "当前等级不可领取";
    [Stored] public string HostNoReward = "当前活跃度未满";
    [Stored] public string ExitGroup = "是否确定退出本群吗？";
    [Stored] public string JoinGroup = "确定要加入该群吗？";
    [Stored] public string AddFriendHint = "";
    /// <summary>
    /// Takes one value because of the {0} in its default; the name alone would give none.
    /// </summary>
    [Stored] public string GroupLifeTime = "({0})";
    [Stored] public string BatteryFullTip = "";
    [Stored] public string FriCirNoContacts = "";
    [Stored] public string FriCirlNoTimes = "";
    [Stored, Slots(2)] public string RoomMissTimer = "";
    [Stored, Slots(2)] public string RoomMissTimer2 = "";
    [Stored] public string FindGroupNotice = "";
    [Stored] public string Full = "当前群组人数已达上限";
}
