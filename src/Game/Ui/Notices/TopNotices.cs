namespace Kelvarin.Game;

static class TopNotices
{
    /// <summary>
    /// Returns the single notice of this type, creating it if needed. It draws over all scenes and survives scene switches.
    /// </summary>
    public static T Notice<T>(ref T? notice) where T : Component, IAssetRoot
    {
        if (notice.Live() is { } there) return there;
        notice = Helper.getAssetRoot<T>();
        notice.World.Scenes.MakePersistent(notice.Object);
        return notice;
    }
}

/// <summary>Tells the player that the server has disconnected them.</summary>
public partial class ShutDownMsgBox : AssetRootWidget
{
    static readonly WorldLocal<ShutDownMsgBox?> _instance = new();

    [Stored] Button _confirmBtn;

    readonly ActionAwaiter _awaiter = new();

    public static ShutDownMsgBox Instance => TopNotices.Notice(ref _instance.Value);

    /// <summary>Completes when the player confirms.</summary>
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

/// <summary>A text with one button, shown over all scenes.</summary>
public partial class AntiAddictionMsgBox : AssetRootWidget
{
    static readonly WorldLocal<AntiAddictionMsgBox?> _instance = new();

    [Stored] Button _confirmBtn;
    [Stored] Label _boxContent;

    readonly ActionAwaiter<MessageBoxButton> _awaiter = new();

    public static AntiAddictionMsgBox Instance => TopNotices.Notice(ref _instance.Value);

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
