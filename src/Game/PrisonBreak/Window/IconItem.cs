namespace Kelvarin.Game;

/// <summary>The icon of a folder or file.</summary>
public partial class IconItem : Button, IRecyclable
{
    [Stored] Image _icon;
    [Stored] Label _name;

    static PrisonBreakManager Manager => PrisonBreakManager.Instance!;

    public void DisplayFolder(PrisonFolderCfg folder, bool isUnLocked)
    {
        _name.Text = Object.Name = folder.Name;
        _icon.Sprite = isUnLocked ? Manager.GetFolderUnlockSprite() : Manager.GetFolderLockSprite();
    }

    public void DisplayFile(PrisonFileCfg file)
    {
        _name.Text = Object.Name = file.Name;
        _icon.Sprite = file.Type switch
        {
            FileType.Picture => Manager.GetPictureSprite(),
            FileType.Text => Manager.GetTextSprite(),
            _ => _icon.Sprite,
        };
    }

    public void Recycle()
    {
        Clicked.Clear();
        Object.IsActive = false;
    }

    public void Dispose() => Object.Destroy();
}
