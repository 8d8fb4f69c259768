using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

/// <summary>Enters the player's postal address, or edits it.</summary>
public sealed partial class EditAddressPanel : Frame
{
    [Stored] TextField _reciever, _phoneNum, _address, _door;
    [Stored] Button _saveBtn;
    [Stored] Label _notice;

    TextField[] _fields = [];
    bool _isEditAddr;

    static BuyManager Manager => BuyManager.Current;
    static CrazyShopping Shop => Player.Current.CrazyShopping;

    AddressInfo? Entered => AddressRules.Clean(new(_reciever.Text, _phoneNum.Text, _address.Text, _door.Text));

    protected override void OnCreate()
    {
        _fields = [_reciever, _phoneNum, _address, _door];
        foreach (var (i, field) in _fields.Index()) field.KeepDraft(() => _isEditAddr ? null : DraftOf(i));
    }

    protected override void OnWake()
    {
        _reciever.CharacterLimit = AddressRules.NameLimit;
        _phoneNum.CharacterLimit = AddressRules.PhoneLimit;
        _address.CharacterLimit = AddressRules.AddressLimit;
        _door.CharacterLimit = AddressRules.DoorLimit;
        foreach (var field in _fields) field.ValueChanged.Add(_ => RefreshSaveButton());
        _saveBtn.Clicked.Add(Save);
        _notice.Text = Manager.BuyCfg.EditAddrNotice;
    }

    public override void Show()
    {
        base.Show();
        Manager.SetTitle(Manager.StrCfg.BuyTitleEditAddr);
        RefreshSaveButton();
        _reciever.Select();
    }

    /// <summary>Enters a new address.</summary>
    public void Display()
    {
        _isEditAddr = false;
        foreach (var (i, field) in _fields.Index()) field.RestoreDraft(DraftOf(i));
        Show();
    }

    public void Display(AddressInfo addrInfo)
    {
        _isEditAddr = true;
        Show();
        (_reciever.Text, _phoneNum.Text, _address.Text, _door.Text) = (addrInfo.Name, addrInfo.Phone, addrInfo.Address, addrInfo.Door);
    }

    /// <summary>Only a new address is kept until it is saved: the form of an existing one always begins with that.</summary>
    static string DraftOf(int field) => $"new address {field}";

    void RefreshSaveButton() => _saveBtn.Interactable = Entered is not null;

    async void Save()
    {
        if (Entered is not { } info) return;
        if (_isEditAddr)
        {
            Shop.ModifyAddress(0, info);
            FrameStack.Close(this);
            return;
        }
        var result = await Shop.AddAddressAsync(info).While(this);
        if (result == AddAddressResult.Success)
        {
            foreach (var field in _fields) field.Text = "";
            FrameStack.Close(this);
        }
        else FlyTip.Refuse(string.Format(Manager.BuyCfg.PostAddressFull, Manager.BuyCfg.AddressNumLimit));
    }
}
