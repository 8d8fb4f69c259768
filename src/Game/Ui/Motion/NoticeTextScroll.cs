using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>Scrolls the system notice from right to left, repeatedly, between its start and end times.</summary>
public partial class NoticeTextScroll : Widget, IMessageListener
{
    const float _checkInterval = 60;

    /// <summary>Speed in canvas units per second.</summary>
    [Stored] public float MoveSpeed = 100;

    /// <summary>Lies behind the text while there is a notice.</summary>
    [Stored] SceneObject _bar;

    readonly TimerValueRef _checkTimer = new();
    Label _textUI = null!;
    RectTransform _rTransform = null!;
    SystemNoticeInfo? _systemNotice;
    bool _has;
    float _distance;

    public ModuleEnum ModuleEnum => ModuleEnum.Chat;

    protected override void OnWake()
    {
        base.OnWake();
        (_textUI, _rTransform) = (Get<Label>()!, Object.Rect!);
        Gate.Send(new CheckSystemNoticeQ());
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (iUnPackable is not NewSystemNoticeP message) return;
        _systemNotice = message.Notice;
        CheckRefresh();
    }

    void CheckRefresh()
    {
        _checkTimer.Stop();
        if (_systemNotice is not { } notice) return;
        int now = Gate.ServerTime;
        if (now > notice.EndTime)
        {
            (_has, _textUI.Text, _systemNotice, _bar.IsActive) = (false, "", null, false);
            return;
        }
        int change = (now < notice.StartTime ? notice.StartTime : notice.EndTime + 1) - now;
        this.AddTimer(Math.Min(change, _checkInterval), CheckRefresh, valueRef: _checkTimer);
        if (now >= notice.StartTime) Refresh(notice.Notice);
    }

    void Refresh(string info)
    {
        info = info.Replace("\r", "").Replace("\n", "");
        if (_has && info == _textUI.Text) return;
        _textUI.Text = info;
        _rTransform.Size = _rTransform.Size with { X = _textUI.Layout.PreferredWidth };
        _distance = _rTransform.Width + (Object.Parent?.Rect?.Width ?? 0);
        _has = _bar.IsActive = true;
    }

    protected override void OnFrame()
    {
        if (!_has) return;
        float x = _rTransform.AnchoredPosition.X - MoveSpeed * World.Clock.Delta;
        _rTransform.AnchoredPosition = _rTransform.AnchoredPosition with { X = x <= -_distance ? 0 : x };
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _checkTimer.Stop();
    }
}
