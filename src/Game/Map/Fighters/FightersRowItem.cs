namespace Kelvarin.Game;

/// <summary>A row of the fighter selection, as wide as the screen.</summary>
public sealed partial class FightersRowItem : Component, IRecyclable
{
    FighterSelectItem[] _selectItems = [];

    public FighterSelectItem Item(int index) => _selectItems[index];

    public void Initialize(FighterSelectPanel panel)
    {
        var size = Object.Rect!.Size;
        Object.Rect.Size = size * (CanvasHelper.ScreenWidth / size.X);
        _selectItems = [.. Object.GetAllInChildren<FighterSelectItem>()];
        foreach (var item in _selectItems) item.Initialize(panel);
    }

    public void Recycle()
    {
        foreach (var item in _selectItems) item.Object.IsActive = false;
        Object.IsActive = false;
        Object.SetParent(null);
    }

    public void Dispose() => Object.Destroy();
}
