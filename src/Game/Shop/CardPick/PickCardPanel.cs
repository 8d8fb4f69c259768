using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>Draws mailable cards from one of two pools: a single one for diamonds, or ten for real money.</summary>
public sealed partial class PickCardPanel : Frame, IMessageListener
{
    [Stored] Image Bkg, _preview;
    [Stored] Label _diamondCost, _moneyCost, _pickTimes, _reward, _firstPickDesc, _cardName, _cardType;

    /// <summary>The promised card, and all cards.</summary>
    [Stored, Child<Button>(0), Child<Button>(1)] Transform _previewBtnsParent;
    [Stored] Button _shiftGroupBtn;

    /// <summary>One card, and ten.</summary>
    [Stored, Child<Button>(0), Child<Button>(1)] Transform _pickBtnsParent;

    public ModuleEnum ModuleEnum => ModuleEnum.Card;

    static BuyManager Manager => BuyManager.Current;
    static Logics.Players.Card Cards => Player.Current.Card;
    static PickCardCfg PickCfg => Manager.BuyCfg.PickCardCfg;
    static CardPool Pool => PickCfg.CardPools[Cards.CurrentPoolIndex];

    protected override void OnWake()
    {
        _previewBtnsParent.GetChildComponent<Button>(0)!.Clicked.Add(OnPreviewSingleClick);
        _previewBtnsParent.GetChildComponent<Button>(1)!.Clicked.Add(OnPreviewAllClick);
        _shiftGroupBtn.Clicked.Add(OnShiftGroupClick);
        _pickBtnsParent.GetChildComponent<Button>(0)!.Clicked.Add(() => Manager.MessageBox.DisplayDiamondCost());
        _pickBtnsParent.GetChildComponent<Button>(1)!.Clicked.Add(OnPickTenClick);
        _diamondCost.Text = $"{PickCfg.DiamondCost}";
    }

    public override async void Show()
    {
        base.Show();
        Manager.SetTitle(Manager.StrCfg.BuyTitlePickCard);
        RefreshPanel(Cards.CurrentPoolIndex);
        // Drawn cards join the collection only while this list is loaded.
        await Cards.GetMailableCards();
    }

    public void RefreshPanel(int poolIndex)
    {
        var (pool, texts) = (PickCfg.CardPools[poolIndex], Manager.StrCfg);
        Bkg.Sprite = pool.Bkg.LoadSprite(AssetRoot);
        _preview.Sprite = pool.Card.BreviaryImg.LoadSprite(AssetRoot);
        (_firstPickDesc.Text, _cardName.Text, _pickTimes.Text) = (pool.FirstPickDesc, pool.Card.Name, pool.PickTimes);
        _cardType.Text = string.Format(texts.GroupLifeTime, pool.Card.Type);
        _reward.Text = string.Format(pool.RewardFmt, pool.RewardNum);
        _moneyCost.Text = string.Format(texts.MoneySign, pool.MoneyCost);
        ShowPromise();
    }

    /// <summary>Only the first ten cards from a pool contain the one that it promises.</summary>
    async void ShowPromise()
    {
        if (Player.Instance is not { } player) return;
        var flags = await player.GetPayFlags().While(this);
        _firstPickDesc.Object.Parent!.IsActive = !flags[Pool.PayCfgId];
    }

    public void OnShiftGroupClick()
    {
        Cards.SwitchPool();
        RefreshPanel(Cards.CurrentPoolIndex);
    }

    public void OnPreviewSingleClick() => Manager.PreviewPanel.Show(Pool.Card);

    public void OnPreviewAllClick() => Manager.PreviewPanel.Show(Pool.Cards);

    /// <summary>The cards arrive as a push.</summary>
    public void OnPickTenClick() => PayManager.Instance.Display(Helper.getCfg<PayCfg>(AssetRoot)[Pool.PayCfgId]!, ShowPromise);

    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (message is PayPickSkinP paid) Manager.PickCardAnim.PlayPickMoreAnim(paid.Cards);
    }
}
