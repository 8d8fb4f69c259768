using System.Globalization;
using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>A call in the log.</summary>
public sealed partial class CallRecordItem : PhoneListItem
{
    [Stored] public PlayerHead HeadIcon;
    [Stored] public Image CallShowIcon;
    [Stored] public Label PhoneText, DateText;
    [Stored] public Button RecallBtn;

    protected override Button CallButton => RecallBtn;

    public void Display(CallRecordInfo record)
    {
        Display(record.TargetId, HeadIcon, PhoneText);
        DateText.Text = TimerManager.GetDateTime(record.TimeStamp).ToString("yyyy/MM/dd HH:mm", CultureInfo.InvariantCulture);
        var cfg = Manager.PhoneCfg;
        string icon = record.State != Phone.Connected ? cfg.MissedIcon : record.IsCaller ? cfg.CallOutIcon : cfg.CallInIco;
        CallShowIcon.Sprite = icon.LoadSprite(Manager);
    }
}
