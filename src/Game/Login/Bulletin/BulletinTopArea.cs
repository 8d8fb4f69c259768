namespace Script.UI.Login.Bulletin;

/// <summary>
/// An endless carousel of the bulletin's pictures. It shows the middle of three slots; after a swipe the pictures shift by one slot and the
/// view jumps back.
/// </summary>
public partial class BulletinTopArea : Widget, IPointerDown, IPointerUp
{
    const float _switchThreshold = 0.25f, _lerpFactor = 0.2f, _middle = 0.5f, _near = 0.001f;

    /// <summary>Its children hold the pictures, from left to right.</summary>
    [Stored] RectTransform _grid;

    BulletinPanel _bulletinPanel = null!;
    ScrollView _scrollRect = null!;
    Image[] _images = [];
    string[] _pictures = [];

    /// <summary>The index of the middle picture, before wrapping into range.</summary>
    int _showIndex;

    public void Initialize(BulletinPanel bulletinPanel)
    {
        _bulletinPanel = bulletinPanel;
        _scrollRect = Get<ScrollView>()!;
        int count = _grid.Object.ChildCount;
        _images = new Image[count];
        for (int i = 0; i < count; i++) _images[i] = _grid.GetChildComponent<Image>((i + 1) % count)!;
    }

    public void Display(string[] pictures)
    {
        _pictures = pictures;
        _scrollRect.Horizontal = pictures.Length > 1;
        foreach (var image in _images) image.Object.IsActive = pictures.Length > 0;
        ResetBulletin(0);
    }

    /// <summary>Shows nothing until the next pictures are loaded.</summary>
    public void Clear() => Display([]);

    public void ResetBulletin(int showIndex)
    {
        StopRoutines();
        _showIndex = showIndex;
        _scrollRect.HorizontalNormalizedPosition = _middle;
        SetPictures();
    }

    public void SetPictures()
    {
        for (int i = 0; i < _images.Length && _pictures.Length > 0; i++)
            // The last slot is left of the middle one.
            _images[i].Sprite = _pictures[Mod(_showIndex + (i == _images.Length - 1 ? -1 : i), _pictures.Length)].LoadSprite(AssetRoot);
    }

    public static int Mod(int offset, int max) => (offset % max + max) % max;

    public void OnPointerDown(PointerEvent e) => StopRoutines();

    public void OnPointerUp(PointerEvent e)
    {
        if (_pictures.Length < 2) return;
        float position = _scrollRect.HorizontalNormalizedPosition, off = position - _middle;
        if (Math.Abs(off) >= _switchThreshold)
        {
            int step = off > 0 ? 1 : -1;
            _showIndex += step;
            SetPictures();
            // The same picture stays under the finger.
            _scrollRect.HorizontalNormalizedPosition = position - step * _middle;
            _bulletinPanel.OnSlideBulletin(Mod(_showIndex, _pictures.Length));
        }
        Run(Centre());
    }

    IEnumerator<Wait> Centre()
    {
        // The end-drag event follows the release and would add inertia.
        yield return Wait.Frame;
        _scrollRect.StopMovement();
        while (Math.Abs(_scrollRect.HorizontalNormalizedPosition - _middle) > _near)
        {
            _scrollRect.HorizontalNormalizedPosition += (_middle - _scrollRect.HorizontalNormalizedPosition) * _lerpFactor;
            yield return Wait.Frame;
        }
        _scrollRect.HorizontalNormalizedPosition = _middle;
    }
}
