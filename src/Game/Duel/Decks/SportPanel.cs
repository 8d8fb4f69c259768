namespace Kelvarin.Game;

/// <summary>The deck editor of the normal match, with the choice of deck, the stamina switch and the button that signs up.</summary>
public sealed partial class SportPanel : DeckEditPanel
{
    static readonly Color UnpaidTint = new(0.5f, 0.5f, 0.5f);

    [Stored] DropDown _deckSelectDrop;
    [Stored] Toggle _powerCostToggle;
    [Stored] Image _powerCostMarkBkg, _powerCostBatteryFront;
    [Stored] Label _powerCostText;
    [Stored] PowerCostMessagePanel _msgPanel;

    protected override DeckCardLimt DeckLimitCfg => Manager.DuelCfg.DecksCardLimt[Rules.MatchType.Sport.ToIndex()];

    int DeckSelectIndex => _deckSelectDrop.Value;

    bool CanPay => Player.Current.Stamina >= Manager.DuelCfg.PowerCost;

    protected override async CoroutineTask<List<int>> GetDeckInfo() => [.. await Player.Current.Card.GetCardGroupInfo(DeckSelectIndex)];

    protected override void OnCreate()
    {
        base.OnCreate();
        _deckSelectDrop.ValueChanged.Add(OnDeckSelected);
        _powerCostToggle.ValueChanged.Add(OnPowerCostChanged);
    }

    protected override void OnWake()
    {
        base.OnWake();
        _deckSelectDrop.SetOptions(Manager.DuelCfg.DeckNames);
        _deckSelectDrop.SetWithoutNotify(Player.Current.Persistent.DuelDeck);
        _powerCostText.Text = string.Format(Manager.StrCfg.DuelPowerCost, Manager.DuelCfg.PowerCost);
    }

    public override void Show()
    {
        base.Show();
        Manager.SetTitleText(Manager.StrCfg.DuelSport);
        _powerCostToggle.SetWithoutNotify(Player.Current.Persistent.DuelPowerCost && CanPay);
        RefreshPowerCost();
    }

    protected override CoroutineTask SaveDeck(List<int> deck) => Player.Current.Card.SetCardGroupInfo(DeckSelectIndex, deck);

    void OnDeckSelected(int index)
    {
        Player.Current.Persistent.DuelDeck = index;
        LoadDeck();
    }

    /// <summary>Only the player's own choice is kept: a used-up battery switches the payment off just for now.</summary>
    void OnPowerCostChanged(bool isOn)
    {
        // Who tries the switch with a used-up battery has to put it back, and doesn't mean the next duels.
        if (CanPay) Player.Current.Persistent.DuelPowerCost = isOn;
        if (!isOn) _msgPanel.Display(() => _powerCostToggle.IsOn = true);
        RefreshPowerCost();
    }

    void RefreshPowerCost()
    {
        bool isOn = _powerCostToggle.IsOn;
        _powerCostMarkBkg.Color = _powerCostText.Color = isOn ? Color.White : UnpaidTint;
        _powerCostBatteryFront.FillAmount = isOn ? 1 : 0;
    }

    protected override void Fight()
    {
        var player = Player.Current;
        bool isPaid = _powerCostToggle.IsOn;
        if (isPaid && !player.CheckDeductStamina(Manager.DuelCfg.PowerCost))
        {
            FlyTip.Refuse(Manager.StrCfg.BTNoPower);
            return;
        }
        player.Card.SignMatch(DeckSelectIndex, isPaid);
        MatchingPanel.Instance.ShowSport(DeckSelectIndex);
    }
}
