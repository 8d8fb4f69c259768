namespace Kelvarin.Game;

/// <summary>A room tag, in the owner's settings or in their tag picker.</summary>
public sealed partial class GroupLabelItem : AssetNodeWidget
{
    /// <summary>The first two are for the settings page, where a tap opens the picker; the others are for the picker.</summary>
    public enum StateType { NoDate, Clickable, Selected, UnSelected }

    [Stored] Image _background;
    [Stored] Label _label;
    [Stored] Color _unselectedColor = Color.Black;

    MainSetting _mainSetting = null!;
    StateType _state;
    int _index;

    public void Initialize(MainSetting mainSetting)
    {
        _mainSetting = mainSetting;
        Get<Button>()!.Clicked.Add(OnClick);
    }

    /// <param name="index">The tag's place in <see cref="ChatCfg.Tags"/>; -1 outside the picker.</param>
    public void Refresh(string label, StateType state, int index)
    {
        (_label.Text, _index) = (state == StateType.NoDate ? "" : label, index);
        SetState(state);
    }

    void SetState(StateType state)
    {
        _state = state;
        var cfg = Helper.getCfg<ChatCfg>(AssetRoot);
        bool isFilled = state is StateType.Clickable or StateType.Selected;
        _background.Sprite = (isFilled ? cfg.LabelHasData : cfg.LabelNoData).LoadSprite(AssetRoot);
        _label.Color = isFilled ? Color.White : _unselectedColor;
    }

    void OnClick()
    {
        if (_state is StateType.NoDate or StateType.Clickable)
        {
            _mainSetting.ShowLabelSelectPanel();
            return;
        }
        bool set = _state == StateType.UnSelected;
        if (set && _mainSetting.IsRoomTagMax()) return;
        SetState(set ? StateType.Selected : StateType.UnSelected);
        _mainSetting.OnLabelClick(_index, set);
    }
}
