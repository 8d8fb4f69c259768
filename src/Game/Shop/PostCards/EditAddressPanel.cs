using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

/// <summary>Enters the player's postal address, or edits it.</summary>
public sealed partial class EditAddressPanel : Frame
{
    [Stored] TextField _reciever, _phoneNum, _address, _door;
    [Stored] Button _saveBtn;
    [Stored] Label _notice;

    bool _isEditAddr;

    static BuyManager Manager => BuyManager.Current;
    static CrazyShopping Shop => Player.Current.CrazyShopping;

    AddressInfo? Entered => AddressRules.Clean(new(_reciever.Text, _phoneNum.Text, _address.Text, _door.Text));

    protected override void OnWake()
    {
        _reciever.CharacterLimit = AddressRules.NameLimit;
        _phoneNum.CharacterLimit = AddressRules.PhoneLimit;
        _address.CharacterLimit = AddressRules.AddressLimit;
        _door.CharacterLimit = AddressRules.DoorLimit;
        foreach (var field in (TextField[])[_reciever, _phoneNum, _address, _door]) field.ValueChanged.Add(_ => RefreshSaveButton());
        _saveBtn.Clicked.Add(Save);
        _notice.Text = Manager.BuyCfg.EditAddrNotice;
    }

    public override void Show()
    {
        base.Show();
        Manager.SetTitle(Manager.StrCfg.BuyTitleEditAddr);
        RefreshSaveButton();
    }

    /// <summary>Enters a new address.</summary>
    public void Display()
    {
        Show();
        _isEditAddr = false;
    }

    public void Display(AddressInfo addrInfo)
    {
        Show();
        _isEditAddr = true;
        (_reciever.Text, _phoneNum.Text, _address.Text, _door.Text) = (addrInfo.Name, addrInfo.Phone, addrInfo.Address, addrInfo.Door);
    }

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
        if (result == AddAddressResult.Success) FrameStack.Close(this);
        else FlyTip.Refuse(string.Format(Manager.BuyCfg.PostAddressFull, Manager.BuyCfg.AddressNumLimit));
    }
}
