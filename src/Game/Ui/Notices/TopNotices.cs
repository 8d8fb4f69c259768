namespace Kelvarin.Game;

static class TopNotices
{
    /// <summary>The one notice of its kind. It stands over all scenes and survives their change.</summary>
    public static T Notice<T>(ref T? notice) where T : Component, IAssetRoot
    {
        if (notice.Live() is { } there) return there;
        notice = Helper.getAssetRoot<T>();
        notice.World.Scenes.MakePersistent(notice.Object);
        return notice;
    }
}

/// <summary>Tells the player that he was removed from the game.</summary>
public partial class ShutDownMsgBox : AssetRootWidget
{
    static ShutDownMsgBox? _instance;

    [Stored] Button _confirmBtn;

    readonly ActionAwaiter _awaiter = new();

    public static ShutDownMsgBox Instance => TopNotices.Notice(ref _instance);

    /// <summary>Awaited until the player has confirmed it.</summary>
    public ActionAwaiter Display()
    {
        Show();
        return _awaiter;
    }

    protected override void OnWake() => _confirmBtn.Clicked.Add(() =>
    {
        Hide();
        _awaiter.Invoke();
    });
}

/// <summary>A text with one button, over all scenes.</summary>
public partial class AntiAddictionMsgBox : AssetRootWidget
{
    static AntiAddictionMsgBox? _instance;

    [Stored] Button _confirmBtn;
    [Stored] Label _boxContent;

    readonly ActionAwaiter<MessageBoxButton> _awaiter = new();

    public static AntiAddictionMsgBox Instance => TopNotices.Notice(ref _instance);

    public ActionAwaiter<MessageBoxButton> Show(string content)
    {
        Show();
        _boxContent.Text = content;
        return _awaiter;
    }

    protected override void OnWake() => _confirmBtn.Clicked.Add(() =>
    {
        Hide();
        _awaiter.Invoke(MessageBoxButton.Ok);
    });
}
