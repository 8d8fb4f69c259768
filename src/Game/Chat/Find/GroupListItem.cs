using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>A room in the finder's list.</summary>
public sealed partial class GroupListItem : AssetNodeWidget
{
    [Stored] public Image Head;

    /// <summary>Shows the room's name.</summary>
    [Stored] public Label ID;
    [Stored] public Label Describe, Number;

    /// <summary>The pattern of a tag label, and the parent of its copies.</summary>
    [Stored] public SceneObject LableGo, Grid;
    [Stored] Label _missTimer;

    RoomSearchInfo _info = null!;

    public void Initialize(FindGroup findGroup) => Get<Button>()!.Clicked.Add(() => findGroup.OnRoomClick(_info));

    public void DisPlay(RoomSearchInfo info)
    {
        _info = info;
        Head.Sprite = HeadSprites.GroupHead(info.Head, AssetRoot);
        (ID.Text, Describe.Text, Number.Text) = (info.Name, info.Describe, $"{info.Has}/{info.Limit}");
        ShowTags(info.Tags.Data);
        StopRoutines();
        if (IsRunning) Run(RoomLifeText.CountDown(() => info.TimeStamp, left => _missTimer.Text = RoomLifeText.Short(left)));
    }

    void ShowTags(int tags)
    {
        int shown = 0;
        foreach (string name in Helper.getCfg<ChatCfg>(AssetRoot).TagNames(tags))
        {
            var label = shown < Grid.ChildCount ? Grid.Child(shown) : LableGo.Copy(Grid);
            label.GetInChildren<Label>()!.Text = name;
            label.IsActive = true;
            shown++;
        }
        for (int i = shown; i < Grid.ChildCount; i++) Grid.Child(i).IsActive = false;
    }
}
