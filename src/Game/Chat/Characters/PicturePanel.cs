namespace Kelvarin.Game;

/// <summary>Shows the pictures of a conversation on the whole screen. A swipe leads to the next one.</summary>
[Child<ScrollView>]
public sealed partial class PicturePanel : Widget, IPointerDown, IPointerUp
{
    const float Middle = 0.5f, CentringShare = 0.2f;

    /// <summary>The share of the scrolling range that a swipe must cover.</summary>
    [Stored] float _switchThreshold = 0.15f;

    /// <summary>The previous, the shown and the next picture.</summary>
    [Stored, Child<Image>(0, 0), Child<Image>(1, 0), Child<Image>(2, 0)] SceneObject _grid;
    [Stored] Button _returnBtn;

    List<string> _picRecords = [];
    int _showIndex;

    ScrollView Scroll => Get<ScrollView>()!;

    public void Display(string picName)
    {
        var lines = ChatManager.Current.ChatNpcPanel.ChatRecords;
        _picRecords = [.. lines.Where(line => line.ContentType == NpcChat.ContentType.Picture).Select(line => line.Content)];
        _showIndex = Math.Max(0, _picRecords.IndexOf(picName));
        Object.MoveToFront();
        Show();
        Scroll.RectTransform.ForceLayout();
        ResetPictures();
        Scroll.HorizontalNormalizedPosition = Middle;
    }

    public void OnPointerDown(PointerEvent e) => StopRoutines();

    public void OnPointerUp(PointerEvent e)
    {
        float distance = Scroll.HorizontalNormalizedPosition - Middle;
        int next = _showIndex + Math.Sign(distance);
        if (Math.Abs(distance) >= _switchThreshold && next >= 0 && next < _picRecords.Count)
        {
            _showIndex = next;
            ResetPictures();
            // The same picture stays under the finger.
            Scroll.HorizontalNormalizedPosition -= Math.Sign(distance) * Middle;
        }
        StopRoutines();
        Run(Centre());
    }

    protected override void OnCreate() => _returnBtn.Clicked.Add(Hide);

    void ResetPictures()
    {
        for (int i = 0; i < 3; i++)
        {
            int index = _showIndex + i - 1;
            var picture = _grid.Child(i).GetChildComponent<Image>(0)!;
            picture.Object.IsActive = index >= 0 && index < _picRecords.Count;
            if (picture.Object.IsActive) picture.Sprite = _picRecords[index].LoadSprite(AssetRoot);
        }
    }

    IEnumerator<Wait> Centre()
    {
        Scroll.StopMovement();
        while (Math.Abs(Scroll.HorizontalNormalizedPosition - Middle) > 0.001f)
        {
            Scroll.HorizontalNormalizedPosition = float.Lerp(Scroll.HorizontalNormalizedPosition, Middle, CentringShare);
            yield return Wait.Frame;
        }
        Scroll.HorizontalNormalizedPosition = Middle;
    }
}
