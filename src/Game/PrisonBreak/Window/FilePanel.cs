namespace Kelvarin.Game;

/// <summary>The files of a folder: texts to read and pictures to look at.</summary>
public partial class FilePanel : Frame
{
    [Stored] Transform _fileParent;
    [Stored] SceneObject _textBox;
    [Stored] Label _textContent, _textTitle;
    [Stored] Button _textCloseBtn;

    /// <summary>Its second child shows the picture, and closes it when tapped.</summary>
    [Stored, Child<Image>(1), Child<Button>(1)] SceneObject _picture;

    PrisonBreakManager _manager = null!;
    Image _picIcon = null!;

    protected override void OnCreate()
    {
        _manager = Object.GetInParents<PrisonBreakManager>()!;
        _picIcon = _picture.GetChildComponent<Image>(1)!;
        _picIcon.Get<Button>()!.Clicked.Add(() => _picture.IsActive = false);
        _textCloseBtn.Clicked.Add(() => _textBox.IsActive = false);
    }

    public void ShowFiles(PrisonFolderCfg folder)
    {
        Show();
        foreach (var file in folder.Files)
        {
            var icon = _manager.IconList.Alloc(_fileParent.Object);
            icon.DisplayFile(file);
            icon.Clicked.Add(() => OnFileClick(file));
        }
    }

    public void OnFileClick(PrisonFileCfg file)
    {
        switch (file.Type)
        {
            case FileType.Picture:
                _picture.IsActive = true;
                _picIcon.Sprite = file.Image.LoadSprite(AssetRoot);
                break;
            case FileType.Text:
                _textBox.IsActive = true;
                (_textContent.Text, _textTitle.Text) = (file.Content, file.Name);
                break;
        }
    }

    public override void Hide()
    {
        base.Hide();
        _textBox.IsActive = _picture.IsActive = false;
        foreach (var icon in _fileParent.Object.GetAllInChildren<IconItem>()) _manager.IconList.Free(icon);
    }

    public override void OnPause() { }
}
