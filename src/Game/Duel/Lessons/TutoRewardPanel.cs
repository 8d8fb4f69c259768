namespace Kelvarin.Game;

/// <summary>Shows the cards that a lesson offers. After the battle is won, the player picks one of them.</summary>
public sealed partial class TutoRewardPanel : Widget, IKeyLayer
{
    [Stored] Label _titleText;
    [Stored] TutorialCardItem[] _cardItems = [];
    [Stored] Button _confirmBtn;

    int[] _cards = [];
    bool _isTaken;

    /// <summary>True while the player has to pick a card; otherwise they are only shown.</summary>
    public bool IsRewardMode
    {
        get;
        set
        {
            field = value;
            foreach (var item in _cardItems) item.SetPickable(value);
            var texts = Helper.getCfg<StringCfg>(AssetRoot);
            _titleText.Text = value ? texts.GainCardTitle : texts.ViewCardTitle;
        }
    }

    protected override void OnCreate() => _confirmBtn.Clicked.Add(OnConfirmClick);

    /// <param name="questId">Counts from 0.</param>
    /// <param name="isReward">The player picks one of the cards, and the panel then returns to the duel app.</param>
    public void Display(int questId, bool isReward)
    {
        Show();
        _cards = Helper.getCfg<DuelCfg>(AssetRoot).Quests[questId].RewardCards;
        IsRewardMode = isReward;
        for (int i = 0; i < _cardItems.Length; i++) _cardItems[i].Display(_cards[i]);
    }

    public override void Show()
    {
        base.Show();
        Object.MoveToFront();
    }

    public async void OnConfirmClick()
    {
        if (!IsRewardMode)
        {
            Hide();
            return;
        }
        int picked = Array.FindIndex(_cardItems, item => item.IsPicked);
        // A second tap while the first is answered would take the next lesson's reward too.
        if (picked < 0 || _isTaken) return;
        _isTaken = true;
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_reward");
        await Player.Current.Card.UpgradeCardTutoAsync(_cards[picked]).While(this);
        Hide();
        BattleOverPanel.LeaveBattle();
    }
}
