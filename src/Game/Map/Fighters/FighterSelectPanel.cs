using NetMsg.Map;

namespace Kelvarin.Game;

/// <summary>Lists the player's dragons for one fighter slot. The choice is applied when the panel closes.</summary>
[Child<ScrollView>(0), Child<Label>(1, 0), Child<Label>(1, 1)]
public sealed partial class FighterSelectPanel : Frame
{
    const int _eachRowCount = 3;

    [Stored] MapManager _mapManager;

    /// <summary>Shown instead of an empty list.</summary>
    [Stored] SceneObject _noDragons;

    FreeUsedList<FightersRowItem> _freeList = null!;
    ScrollView _scrollRect = null!;
    SceneObject _temperObj = null!;
    Label _temperName = null!, _temperDesc = null!;

    /// <summary>The slot that is being edited; see <see cref="FighterPos"/>.</summary>
    public int PosIndex { get; private set; }

    /// <summary>The dragon chosen for the slot; 0 for none.</summary>
    public int CurrentPosDragonId { get; private set; }

    /// <summary>The item of the chosen dragon; setting it shows the dragon's character.</summary>
    public FighterSelectItem? LastSelectItem
    {
        get => field.Live();
        private set
        {
            field = value;
            RefreshTemper();
        }
    }

    public MapManager MapManager => _mapManager;

    static Map Map => Player.Current.Map;

    protected override void OnCreate()
    {
        _scrollRect = Object.Child(0).Get<ScrollView>()!;
        _temperObj = Object.Child(1);
        (_temperName, _temperDesc) = (_temperObj.Child(0).Get<Label>()!, _temperObj.Child(1).Get<Label>()!);
        _freeList = this.CreatePool<FightersRowItem>(row => row.Initialize(this));
    }

    public async void Display(int slot)
    {
        await Player.Current.Dragons.CheckDragonSynchronized().While(this);
        (PosIndex, CurrentPosDragonId) = (slot, Map.Info!.Fighters[slot]);
        Show();
        Refresh();
    }

    public override void Show()
    {
        base.Show();
        var texts = _mapManager.StrCfg;
        _mapManager.TopTitleArea.DisplayTitle((FighterPos)PosIndex switch
        {
            FighterPos.Left => texts.MapTitleSelectLeft,
            FighterPos.Centre => texts.MapTitleSelectCenter,
            FighterPos.Right => texts.MapTitleSelectRight,
            _ => "",
        });
    }

    public override void Hide()
    {
        bool wasVisible = IsVisible;
        base.Hide();
        if (!wasVisible || Player.Instance is null) return;
        _freeList.Recycle();
        _mapManager.TopTitleArea.DisplayTitle(_mapManager.StrCfg.MapTitleMain);
        if (CurrentPosDragonId != Map.Info!.Fighters[PosIndex] || CurrentPosDragonId == 0) Map.PutOnFighter(PosIndex, CurrentPosDragonId);
        _mapManager.RefreshFighter(PosIndex);
    }

    /// <summary>Who closes the game here leaves the panel too.</summary>
    protected override void OnQuit() => Hide();

    /// <summary>Lists the dragons that are in no other slot.</summary>
    void Refresh()
    {
        LastSelectItem = null;
        var others = Map.Info!.Fighters.Where((_, slot) => slot != PosIndex).ToHashSet();
        int[] dragons = [.. Player.Current.Dragons.DragonDict.Keys.Where(id => !others.Contains(id))];
        _noDragons.IsActive = dragons.Length == 0;
        _freeList.Recycle();
        foreach (int[] row in dragons.Chunk(_eachRowCount))
        {
            var item = _freeList.Alloc(_scrollRect.Content!.Object);
            for (int i = 0; i < row.Length; i++)
            {
                item.Item(i).Display(row[i]);
                if (row[i] == CurrentPosDragonId) LastSelectItem = item.Item(i);
            }
        }
        _scrollRect.VerticalNormalizedPosition = 1;
    }

    public void PutOnFighter(FighterSelectItem item)
    {
        CurrentPosDragonId = item.DragonId;
        LastSelectItem?.RefreshMutable();
        LastSelectItem = item;
    }

    public void RetreatFighter()
    {
        if (PosIndex == (int)FighterPos.Centre) return;
        Map.FighterLeave(PosIndex);
        CurrentPosDragonId = 0;
        LastSelectItem?.RefreshMutable();
        LastSelectItem = null;
    }

    void RefreshTemper()
    {
        var dragon = LastSelectItem is { } item ? Player.Current.Dragons.GetDragon(item.DragonId) : null;
        _temperObj.IsActive = dragon is not null;
        if (dragon is null) return;
        var character = Helper.getCfg<CharacterCfgs>(AssetRoot)[dragon.CharacterId]!;
        (_temperName.Text, _temperDesc.Text) = (character.Name, character.Describe);
    }
}
