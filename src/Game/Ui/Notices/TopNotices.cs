using Auxiliary.Awaiters;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Game;

/// <summary>Tells the player that he was removed from the game. It stands over all scenes and survives their change.</summary>
public partial class ShutDownMsgBox : AssetRootWidget
{
    static ShutDownMsgBox? _instance;

    [Stored] Button _confirmBtn;

    readonly ActionAwaiter _awaiter = new();

    public static ShutDownMsgBox Instance
    {
        get
        {
            if (_instance.Live() is { } there) return there;
            _instance = Helper.getAssetRoot<ShutDownMsgBox>();
            _instance.Initialize();
            _instance.World.Scenes.Keep(_instance.Object);
            return _instance;
        }
    }

    void Initialize() => _confirmBtn.Clicked.Add(() =>
    {
        Hide();
        _awaiter.Invoke();
    });

    /// <summary>Awaited until the player has confirmed it.</summary>
    public ActionAwaiter Display()
    {
        Show();
        return _awaiter;
    }
}

/// <summary>A text with one button, over all scenes.</summary>
public partial class AntiAddictionMsgBox : AssetRootWidget
{
    static AntiAddictionMsgBox? _instance;

    [Stored] Button _confirmBtn;
    [Stored] Label _boxContent;

    readonly ActionAwaiter<MessageBoxButton> _awaiter = new();

    public static AntiAddictionMsgBox Instance
    {
        get
        {
            if (_instance.Live() is { } there) return there;
            _instance = Helper.getAssetRoot<AntiAddictionMsgBox>();
            _instance.World.Scenes.Keep(_instance.Object);
            return _instance;
        }
    }

    public ActionAwaiter<MessageBoxButton> Show(string content)
    {
        Show();
        _boxContent.Text = content;
        return _awaiter;
    }

    protected override void OnWake() => _confirmBtn.Clicked.Add(OnConfirmBtnClick);

    void OnConfirmBtnClick()
    {
        Hide();
        _awaiter.Invoke(MessageBoxButton.Ok);
    }
}
