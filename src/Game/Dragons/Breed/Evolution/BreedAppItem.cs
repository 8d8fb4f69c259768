namespace Kelvarin.Game;

/// <summary>A candidate for a fusion.</summary>
public sealed partial class BreedAppItem : Selectable, IRecyclable
{
    [Stored] Image _frame, _icon;
    [Stored] Label _name;

    MergeSelectPanel _mergeSelectPanel = null!;

    public Dragon? Dragon { get; private set; }

    public void Initialize(MergeSelectPanel panel) => _mergeSelectPanel = panel;

    public void Display(Dragon dragon)
    {
        Dragon = dragon;
        _icon.Sprite = dragon.Cfg.CurThemeAppIcon.LoadSprite(_mergeSelectPanel.AssetRoot);
        // Two of a kind look alike, and the chosen one is lost.
        _name.Text = dragon.DisplayName;
    }

    public override void OnSelect(PointerEvent? e)
    {
        base.OnSelect(e);
        _mergeSelectPanel.Choose(this);
        _frame.Color = Color.White;
    }

    public void ClearSelect() => _frame.Color = Color.Clear;

    public void Recycle()
    {
        ClearSelect();
        Object.IsActive = false;
    }

    public void Dispose() => Object.Destroy();
}
