namespace Kelvarin.Game;

// The pickers for the room's head and its tags. Each is filled when it is first opened, and a tap beside it closes it.
partial class MainSetting
{
    [Stored] Image _changeHeadImg;
    [Stored] SceneObject _headListPanel, _headGrid, _labelListPanel, _labelGrid, _roomLabelAnchorParent;
    [Stored] Button _headListOpenButton, _labelEditBtn, _clickMaskBtn, _labelDoneBtn;

    readonly List<GroupLabelItem> _pickerLabels = [];
    FreeUsedList<GroupLabelItem> _rowLabels = null!;

    public void OnHeadClick(int headId, Sprite head)
    {
        _changeHeadImg.Sprite = head;
        _cache = _cache with { Head = headId };
        HidePickers();
    }

    public void OnLabelClick(int index, bool set) =>
        _cache = _cache with { Tags = set ? _cache.Tags | 1 << index : _cache.Tags & ~(1 << index) };

    public bool IsRoomTagMax() => ChatCfg.TagNames(_cache.Tags).Count() >= ChatCfg.TagMaxLimit;

    public void ShowLabelSelectPanel()
    {
        for (int i = 0; i < ChatCfg.Tags.Length; i++)
        {
            if (i == _pickerLabels.Count)
            {
                _pickerLabels.Add(this.Instantiate<GroupLabelItem>(_labelGrid));
                _pickerLabels[i].Initialize(this);
            }
            bool isSet = (_cache.Tags & 1 << i) != 0;
            _pickerLabels[i].Refresh(ChatCfg.Tags[i], isSet ? GroupLabelItem.StateType.Selected : GroupLabelItem.StateType.UnSelected, i);
        }
        _clickMaskBtn.Object.IsActive = _labelListPanel.IsActive = true;
    }

    void CreatePickers()
    {
        _rowLabels = this.CreatePool<GroupLabelItem>(label => label.Initialize(this));
        _headListOpenButton.Clicked.Add(ShowHeadList);
        _labelEditBtn.Clicked.Add(ShowLabelSelectPanel);
        _clickMaskBtn.Clicked.Add(OnPickerClosed);
        _labelDoneBtn.Clicked.Add(OnPickerClosed);
    }

    void ShowHeadList()
    {
        for (int id = _headGrid.ChildCount + 1; id <= Manager.GroupHeadConfig.Length; id++)
        {
            var head = this.Instantiate<GroupHeadItem>(_headGrid);
            head.Initialize(this);
            head.Display(id);
        }
        _clickMaskBtn.Object.IsActive = _headListPanel.IsActive = true;
    }

    void OnPickerClosed()
    {
        HidePickers();
        RefreshTagRow();
    }

    void HidePickers() => _clickMaskBtn.Object.IsActive = _headListPanel.IsActive = _labelListPanel.IsActive = false;

    void RefreshTagRow()
    {
        _rowLabels.Recycle();
        foreach (string name in ChatCfg.TagNames(_cache.Tags))
            _rowLabels.Alloc(_roomLabelAnchorParent).Refresh(name, GroupLabelItem.StateType.Clickable, -1);
        if (_rowLabels.Used.Count == 0) _rowLabels.Alloc(_roomLabelAnchorParent).Refresh("", GroupLabelItem.StateType.NoDate, -1);
    }
}
