namespace Kelvarin.Game;

/// <summary>The phone app's call log.</summary>
public sealed partial class RecordPanel : Widget
{
    [Stored] public SceneObject ContactBoxGrid;
    [Stored] SceneObject _noRecordTip;
    [Stored] ScrollView _scroll;

    FreeUsedList<CallRecordItem> _free = null!;

    protected override void OnCreate()
    {
        var group = ContactBoxGrid.Get<ToggleGroup>()!;
        _free = this.CreatePool<CallRecordItem>(item => item.Initialize(group));
    }

    protected override void OnWake() => _noRecordTip.GetInChildren<Label>()!.Text = PhoneManager.Current.StrCfgs.NoRecordTips;

    protected override async void OnEnable()
    {
        var records = await Player.Current.Phone.GetRecordInfosAsync().While(this.BeginRefresh());
        _noRecordTip.IsActive = records.Count == 0;
        foreach (var record in records) _free.Alloc(ContactBoxGrid).Display(record);
        _scroll.VerticalNormalizedPosition = 1;
    }

    protected override void OnDisable()
    {
        this.BeginRefresh();
        _free.Recycle();
    }
}
