namespace Script.UI.DiaryStandalone;

/// <summary>A place of the story with its picture, which lies a little askew beside the words.</summary>
public partial class TransportPointItem : Component, IRecyclable
{
    [Stored] public Button EnterPoint;
    [Stored] public RectTransform _scaler;
    [Stored] public Image Icon;
    [Stored] public Label Desc;

    /// <summary>Makes it as high as its cell.</summary>
    public TransportPointItem Initialize(Vector2 frameSize)
    {
        float scale = frameSize.Y / _scaler.Height;
        _scaler.LocalScale = new(scale, scale, 1);
        return this;
    }

    /// <param name="action">Null for a place that is still locked.</param>
    public void Display(Sprite sprite, string desc, float angle, TransportPoint.PreviewPosType previewPos, Action? action)
    {
        Object.IsActive = true;
        Icon.Sprite = sprite;
        Icon.Transform.Rotate(new(0, 0, angle));
        Desc.Text = desc;
        if (action is not null) EnterPoint.Clicked.Add(action);
        if (previewPos == TransportPoint.PreviewPosType.Right) Icon.Object.MoveToFront();
        else Icon.Object.MoveToBack();
    }

    public void Recycle()
    {
        EnterPoint.Clicked.Clear();
        Icon.Transform.LocalRotation = Quaternion.Identity;
        Object.IsActive = false;
        Object.SetParent(null);
    }

    public void Dispose() => Object.Destroy();
}
