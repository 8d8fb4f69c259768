namespace Kelvarin.Game;

/// <summary>The map's title with the way back. The main title also has a help button.</summary>
[Child<Image>(0), Child<Label>(0, 0), Child<Button>(1)]
public sealed partial class TopTitleAreaPanel : AssetNodeWidget
{
    [Stored] SceneObject _helpObj;

    Image _titleBkg = null!;
    Label _title = null!;

    static MapManager? Window => MapManager.Instance;

    protected override void OnCreate()
    {
        _titleBkg = Object.Child(0).Get<Image>()!;
        _title = Object.Child(0).Child(0).Get<Label>()!;
        Object.Child(1).Get<Button>()!.Clicked.Add(FrameStack.Backrack);
        _helpObj.Get<Button>()!.Clicked.Add(() => Window?.MesssagePanel.DisplayHelpBox());
    }

    public void DisplayTitle(string title)
    {
        bool isMain = title == Helper.getCfg<StringCfg>(AssetRoot).MapTitleMain;
        _title.Text = title;
        _titleBkg.Sprite = Helper.getCfg<MapCfg>(AssetRoot).TitleBkgs[isMain ? 0 : 1].LoadSprite(AssetRoot);
        _titleBkg.SetNativeSize();
        _helpObj.IsActive = isMain;
    }
}
