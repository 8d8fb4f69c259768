namespace Kelvarin.Game;

/// <summary>One of the pictures that an owner can give a room.</summary>
public sealed partial class GroupHeadItem : Component
{
    [Stored] Image _image;

    int _headId;

    public void Initialize(MainSetting mainSetting) => Get<Button>()!.Clicked.Add(() => mainSetting.OnHeadClick(_headId, _image.Sprite!));

    public void Display(int headId) => (_headId, _image.Sprite) = (headId, ChatManager.Current.GetGroupHeadSprite(headId));
}
