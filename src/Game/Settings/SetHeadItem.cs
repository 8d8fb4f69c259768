namespace Kelvarin.Game;

/// <summary>One head in the <see cref="ChangeHeadPanel"/>. A tap selects it.</summary>
public partial class SetHeadItem : Selectable
{
    [Stored] Image _selectBkg, _headIcon;
    [Stored] SceneObject _locked, _inUsing;

    ChangeHeadPanel _changeHeadPanel = null!;

    /// <summary>The head's position in <see cref="SetCfg.UsableHeads"/>.</summary>
    public int UsableIndex { get; private set; }

    public bool IsOwned { get; private set; }

    public void Initialize(ChangeHeadPanel panel) => _changeHeadPanel = panel;

    public void Display(int usableIndex, Sprite icon, bool isOwned, bool isInUse)
    {
        UsableIndex = usableIndex;
        IsOwned = isOwned;
        Object.Name = $"Head{usableIndex}";
        _headIcon.Sprite = icon;
        _locked.IsActive = !isOwned;
        _inUsing.IsActive = isInUse;
        Highlight(false);
    }

    public override void OnSelect(PointerEvent? e)
    {
        base.OnSelect(e);
        _changeHeadPanel.OnHeadItemSelected(this);
    }

    /// <summary>Shows or hides the ring. While it is hidden, its transparent image still catches the pointer.</summary>
    public void Highlight(bool isOn) => _selectBkg.Color = Color.White.WithAlpha(isOn ? 1 : 0);
}
