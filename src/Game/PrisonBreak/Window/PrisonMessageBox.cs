namespace Kelvarin.Game;

/// <summary>The app's message box: hints, what an exchange has brought, and the question for a folder's password.</summary>
public partial class PrisonMessageBox : Widget, IKeyLayer
{
    [Stored] Label _title, _exchangeHint, _placeHolder;
    [Stored] RadioGroup _group;
    [Stored] MutexShowItem _noPower, _exchange, _eggNimiety, _decode;
    [Stored] Button _closeBtn, _confirmBtn, _decodeBtn;
    [Stored] TextField _inputField;

    /// <summary>Covers the input after a wrong password; a tap clears both.</summary>
    [Stored] Button _wrongAlert;

    StringCfg Texts => Helper.getCfg<StringCfg>(AssetRoot);

    protected override void OnCreate()
    {
        _closeBtn.Clicked.Add(Hide);
        _confirmBtn.Clicked.Add(Hide);
        _wrongAlert.Clicked.Add(ResetInputField);
        _wrongAlert.Clicked.Add(_inputField.Select);
    }

    public void DisplayNoPower() => DisplayHint(_noPower, "sound_refuse");

    public void DisplayEggNimiety() => DisplayHint(_eggNimiety, "sound_refuse");

    public void DisplayExchange(string commodityName, int num)
    {
        DisplayHint(_exchange, "sound_coin");
        _exchangeHint.Text = string.Format(Texts.ExchangeFmt, commodityName, num);
    }

    /// <summary>Asks for the folder's password.</summary>
    public void DisplayDecode(PrisonFolderCfg folder)
    {
        Display(_decode, _decodeBtn, Texts.PrisonDecodeTitle);
        ResetInputField();
        _inputField.Select();
        _placeHolder.Text = folder.PasswordHint;
        _decodeBtn.Clicked.Add(() => OnDecodeBtnClick(folder));
    }

    void DisplayHint(MutexShowItem page, string sound)
    {
        Display(page, _confirmBtn, Texts.PrisonHintTitle);
        AudioManager.PlayNoWait(AudioChannelType.Foreground, sound);
    }

    void Display(MutexShowItem page, Button button, string title)
    {
        Show();
        ResetBtn();
        _group.NotifySelected(page);
        button.Object.IsActive = true;
        _title.Text = title;
    }

    void OnDecodeBtnClick(PrisonFolderCfg decodeFolder)
    {
        if (!PrisonPassword.Try(_inputField.Text, decodeFolder.Password))
        {
            _wrongAlert.Object.IsActive = true;
            return;
        }
        PrisonBreakManager.Instance?.FolderPanel.UnlockFolder(decodeFolder.Id);
        Hide();
    }

    void ResetBtn()
    {
        _confirmBtn.Object.IsActive = _decodeBtn.Object.IsActive = false;
        _decodeBtn.Clicked.Clear();
    }

    void ResetInputField()
    {
        _inputField.SetWithoutNotify("");
        _wrongAlert.Object.IsActive = false;
    }
}
