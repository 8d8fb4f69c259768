namespace Script.UI.Login.Bulletin;

/// <summary>The thumbnail of a bulletin picture.</summary>
[Child<TweenAnimation>(0)]
public partial class BulletinItem : Toggle, IAssetNode, IRecyclable
{
    [Stored] Image _picture;

    TweenAnimation _itemAnim = null!;
    BulletinPanel _bulletinPanel = null!;
    IAssetRoot? _root;
    int _index;

    public IAssetRoot AssetRoot => _root ??= AssetManager.GetRootWindow(Transform);

    public BulletinItem Initialize(BulletinPanel bulletinPanel)
    {
        _itemAnim = Object.GetChildComponent<TweenAnimation>(0)!;
        _bulletinPanel = bulletinPanel;
        ValueChanged.Add(OnSelectStateChange);
        return this;
    }

    public void Display(string picture, int index)
    {
        Object.IsActive = true;
        _index = index;
        _picture.Sprite = picture.LoadSprite(AssetRoot);
        IsOn = index == 0;
    }

    public void OnSelectStateChange(bool value)
    {
        if (value) _itemAnim.Restart();
        else _itemAnim.Rewind();
    }

    public override void OnPointerClick(PointerEvent e)
    {
        base.OnPointerClick(e);
        _bulletinPanel.OnClickBulletin(_index);
    }

    public void Recycle()
    {
        Group = null;
        Object.SetParent(null);
        Object.IsActive = false;
        SetWithoutNotify(false);
        _itemAnim.Rewind();
    }

    public void Dispose() => Object.Destroy();
}
