namespace Kelvarin.Game;

/// <summary>A place on a chapter's page.</summary>
public sealed partial class TransferPointItem : Component, IRecyclable
{
    [Stored] public Button EnterPoint;
    [Stored] public Image Icon;
    [Stored] public Label Desc;

    /// <param name="action">Null for a place that is still locked.</param>
    public void Display(Sprite? sprite, string desc, Action? action)
    {
        Object.IsActive = true;
        Icon.Sprite = sprite;
        Desc.Text = desc;
        if (action is not null) EnterPoint.Clicked.Add(action);
    }

    public void Recycle()
    {
        EnterPoint.Clicked.Clear();
        Object.IsActive = false;
        Object.SetParent(null);
    }

    public void Dispose() => Object.Destroy();
}
