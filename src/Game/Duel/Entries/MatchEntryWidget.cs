namespace Kelvarin.Game;

/// <summary>The entry to one or more kinds of match. While it is closed it is greyed and says why.</summary>
public sealed partial class MatchEntryWidget : Widget
{
    static readonly Color ClosedTint = new(0.5f, 0.5f, 0.5f);

    [Stored] Button[] _entryBtns = [];
    [Stored] Image[] _nameBkgs = [];
    [Stored] Label[] _nameTexts = [];
    [Stored] Image[] _artNameImgs = [], _lockImgs = [];

    /// <summary>Shown only while the entry is open.</summary>
    [Stored] SceneObject? _decorateObj;

    /// <summary>Each child shows one line of the reason, in the label that is its first child.</summary>
    [Stored, Child<Label>(0, 0)] Transform _descParent;

    DuelCfg Cfg => Helper.getCfg<DuelCfg>(AssetRoot);

    protected override void OnWake()
    {
        foreach (var image in _lockImgs) image.Sprite = Cfg.LockImgs[0].LoadSprite(AssetRoot);
    }

    /// <param name="entryActions">One for each button.</param>
    public void AddEntryButtonAction(params Action[] entryActions)
    {
        ArgumentOutOfRangeException.ThrowIfNotEqual(entryActions.Length, _entryBtns.Length);
        for (int i = 0; i < entryActions.Length; i++) _entryBtns[i].Clicked.Add(entryActions[i]);
    }

    /// <summary>Makes a tap count only where the button's picture is at least this opaque.</summary>
    public void SetEntryButtonThreshold(float threshold)
    {
        foreach (var button in _entryBtns) button.Get<Image>()!.AlphaHitTestMinimumThreshold = threshold;
    }

    public void SetEntryOpen(bool isOpen, string? closeDesc = null)
    {
        var cfg = Cfg;
        foreach (var button in _entryBtns) button.Interactable = isOpen;
        foreach (var plate in _nameBkgs) plate.Sprite = cfg.EntryNameSprites[isOpen ? 1 : 0].LoadSprite(AssetRoot);
        foreach (var name in _nameTexts) name.Color = isOpen ? cfg.EntryOpenColor : cfg.EntryCloseColor;
        foreach (var art in _artNameImgs) art.Color = isOpen ? Color.White : ClosedTint;
        foreach (var padlock in _lockImgs) padlock.Object.IsActive = !isOpen;
        _decorateObj?.IsActive = isOpen;
        _descParent.Object.IsActive = !isOpen && !string.IsNullOrEmpty(closeDesc);
        if (_descParent.Object.IsActive) ShowReason(closeDesc!);
    }

    void ShowReason(string reason)
    {
        string[] lines = reason.Trim().Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries);
        for (int i = 0; i < _descParent.Object.ChildCount; i++)
        {
            var line = _descParent.Object.Child(i);
            line.IsActive = i < lines.Length;
            if (line.IsActive) line.GetChildComponent<Label>(0)!.Text = lines[i];
        }
    }
}
