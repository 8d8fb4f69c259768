namespace Kelvarin.Game;

/// <summary>A screen that covers the tabs of the chat app. It sets the shared title bar whenever it appears.</summary>
public abstract partial class ChatFrame : Frame
{
    protected static ChatManager Manager => ChatManager.Current;
    protected static Chat Chat => Player.Current.Chat;

    protected StringCfg StrCfg => Helper.getCfg<StringCfg>(AssetRoot);
    protected ChatCfg ChatCfg => Helper.getCfg<ChatCfg>(AssetRoot);

    protected abstract string Title { get; }

    protected override void OnEnable()
    {
        base.OnEnable();
        Manager.TitleArea.HideAllWidgets();
        RefreshTitle();
    }

    /// <summary>Drops what the screen's current refresh still awaits.</summary>
    protected override void OnDisable()
    {
        base.OnDisable();
        this.BeginRefresh();
    }

    protected void RefreshTitle() => Manager.TitleArea.SetTitle(Title);

    protected static void ShowCaution(string text) => SimpleMsgBox.Instance.DisplayCaution(text);
}
