namespace Kelvarin.Game;

/// <summary>What the title bar shows at its right end.</summary>
public enum TitleWidget { Help, Set, Friend }

/// <summary>The title bar that all pages of the chat app share. Each of its buttons runs one action: the one added last.</summary>
public sealed partial class ChatTitleArea : AssetNodeWidget
{
    [Stored] Label _nameText, _friendNum;
    [Stored] Button _backBtn, _helpBtn, _setBtn;

    public void SetTitle(string title) => _nameText.Text = title;

    public void SetActive(bool value) => Object.IsActive = value;

    public void AddBackCallback(Action action) => Replace(_backBtn, action);
    public void AddHelpCallBack(Action action) => Replace(_helpBtn, action);
    public void AddSetCallBack(Action action) => Replace(_setBtn, action);

    /// <param name="friendsNum">The text of the friend count; <c>null</c> keeps the previous one.</param>
    public void ShowWidget(TitleWidget type, string? friendsNum = null)
    {
        ShowOnly(type);
        if (type == TitleWidget.Friend && friendsNum is not null) _friendNum.Text = friendsNum;
    }

    public void HideAllWidgets() => ShowOnly(null);

    protected override void OnWake() => _setBtn.SetText(Helper.getCfg<StringCfg>(AssetRoot).GroupSeting);

    void ShowOnly(TitleWidget? type)
    {
        _helpBtn.Object.IsActive = type == TitleWidget.Help;
        _setBtn.Object.IsActive = type == TitleWidget.Set;
        _friendNum.Object.Parent!.IsActive = type == TitleWidget.Friend;
    }

    static void Replace(Button button, Action action)
    {
        button.Clicked.Clear();
        button.Clicked.Add(action);
    }
}
