namespace Kelvarin.Game;

/// <summary>Renames the player in two steps: it states the price, then asks for the name.</summary>
public partial class ChangeNameBox : AssetRootWidget
{
    public enum ShowType { Confirm, Input }

    [Stored] Label _titleTxt, _costTxt, _confirmTxt;
    [Stored] RadioGroup _radioGroup;
    [Stored] MutexShowItem _confirmObj, _inputObj;
    [Stored] TextField _nameInput;
    [Stored] Button _cancelBtn, _confirmBtn;

    const string Draft = "name";

    Action? _confirmAction;

    SetCfg Cfg => Helper.getCfg<SetCfg>(this);
    StringCfg Texts => Helper.getCfg<StringCfg>(this);

    protected override void OnCreate()
    {
        _nameInput.KeepDraft(() => Draft);
        _cancelBtn.Clicked.Add(() =>
        {
            _nameInput.Text = "";
            Hide();
        });
        _confirmBtn.Clicked.Add(() => _confirmAction?.Invoke());
    }

    public override void Show()
    {
        base.Show();
        ChangeStyle(ShowType.Confirm);
    }

    public void ChangeStyle(ShowType type)
    {
        switch (type)
        {
            case ShowType.Confirm:
                _radioGroup.NotifySelected(_confirmObj);
                _titleTxt.Text = Texts.Ok;
                _costTxt.Text = $"{Texts.SubSign} {Cfg.ChangeNameCost}";
                _confirmTxt.Text = string.Format(Cfg.ChangeNameDescFmt, Cfg.ChangeNameCost);
                _confirmAction = OnConfirmCost;
                break;
            case ShowType.Input:
                _radioGroup.NotifySelected(_inputObj);
                _titleTxt.Text = Cfg.ChangeNameTitle;
                _nameInput.RestoreDraft(Draft);
                _nameInput.Select();
                _confirmAction = OnConfirmChangeName;
                break;
        }
    }

    public void OnConfirmCost() => ChangeStyle(ShowType.Input);

    public void OnConfirmChangeName()
    {
        // The server ignores a name without visible characters, so it must not be paid for either.
        string name = VisibleText.Of(_nameInput.Text);
        if (name == "")
        {
            FlyTip.Refuse(Helper.getCfg<LoginCfg>(this).NameCannotEmpty);
            return;
        }
        if (!Player.Current.CheckDeductDiamond(Cfg.ChangeNameCost))
        {
            FlyTip.Refuse(Texts.BTDiamondLess);
            return;
        }

        Player.Current.ChangeName(name);
        DynamicCaches.Change(Player.Current.PlayerId, own => own.Name = name);
        SetManager.Instance?.RefreshPlayerName(name);
        Setting.RequestCard();
        FlyTip.Show(Cfg.ChangeNameSuccess);
        _nameInput.Text = "";
        Hide();
    }
}
