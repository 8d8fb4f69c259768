namespace Kelvarin.Game;

/// <summary>The list from which the player picks an egg to sacrifice.</summary>
public partial class HatchEggPanel : Frame
{
    [Stored] Button _retureButton;
    [Stored] SceneObject _parent, _noItemObj;

    /// <summary>The element that the slot needs.</summary>
    [Stored] Image _icon;

    FreeUsedList<HatchEggItem> _freeList = null!;

    /// <summary>The slot being filled.</summary>
    public int SlotIndex { get; private set; }

    protected override void OnCreate()
    {
        _freeList = this.CreatePool<HatchEggItem>(item => item.Initialize(this));
        _retureButton.Clicked.Add(FrameStack.Backrack);
    }

    public async void Display(int slotIndex)
    {
        var eggs = await Player.Current.Hatch.GetEggsAsync().While(this.BeginRefresh());
        if (HatchManager.Instace is not { IsVisible: true } manager) return;
        SlotIndex = slotIndex;
        Show();
        manager.SetTitle(manager.StrCfgs.Sacrifice);
        _icon.Sprite = EggPlates.LoadSlot(manager.EggInfo.Slot[slotIndex], manager.EggInfo.Analyzed, AssetRoot);
        _noItemObj.IsActive = eggs.Count == 0;
        _freeList.Recycle();
        foreach (var egg in eggs.Values) _freeList.Alloc(_parent).Display(egg);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _freeList.Recycle();
    }
}
