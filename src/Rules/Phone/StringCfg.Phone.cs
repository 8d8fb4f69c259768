using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string RecordHint = "通话时间太短";
    [Stored] public string NoMicrophone = "没有录到声音，请检查麦克风";
    [Stored] public string Stop = "通话结束";
    [Stored] public string AddNotExists = "对应玩家不存在";
    [Stored] public string AddSelf = "";
    [Stored] public string AddLimit = "您已经达到好友上限";
    [Stored] public string AddAgain = "重复申请";
    [Stored] public string AddAlready = "已经是好友了";
    [Stored] public string AddInBlackList = "在对方的黑名单中";
    [Stored] public string AddTargetInBlackList = "对方在我的黑名单中";
    [Stored] public string ACRRTargetFull = "对方达到了好友上限";
    [Stored] public string ACRRAgain = "重复添加";
    [Stored] public string ACRRInvalid = "已无效";
    [Stored] public string ReqSend = "好友申请已发送";
    [Stored] public string ReqRecevie = "对方请求添加你为好友";
    [Stored] public string CPRTargetInBlackList = "对方在你的黑名单中";
    [Stored] public string NoRecordTips = "";
    [Stored] public string NoContactTips = "";
}
