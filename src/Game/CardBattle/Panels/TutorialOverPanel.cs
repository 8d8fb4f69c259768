using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The end of a tutorial battle: a hint after a loss, and the way to the quest's reward after a win.</summary>
public sealed partial class TutorialOverPanel : BattleOverPanel
{
    /// <summary>The set-up that grants the first deck.</summary>
    const int FirstBattle = 1;

    [Stored] Label _tutoLostHint, _tutoRwdNum;
    [Stored] SceneObject _tutoLostTip, _tutoRwdPanel;
    [Stored] Transform _content;

    BattleResult _battleResult;

    static BattleInitData InitData => CardBattleManager.Agent.InitData;

    static TutorialProgress Progress => Player.Current.Card.TutorialProgress;

    public override void Display(BattleResult result)
    {
        base.Display(result);
        _battleResult = result;
        _tutoLostHint.Text = InitData.LostHint;
        _tutoLostTip.IsActive = result != BattleResult.Win && !string.IsNullOrWhiteSpace(InitData.LostHint);
        if (result == BattleResult.Win && InitData.Id == FirstBattle && Progress == TutorialProgress.Base) GrantFirstDeck();
        PlayResult(_normal, result);
    }

    protected override void Continue()
    {
        int quest = (int)Progress;
        if (_battleResult == BattleResult.Win && InitData.Id != FirstBattle && InitData.Id == quest + 1)
        {
            Manager.TutoRwdPanel.Display(quest, true);
            return;
        }
        LeaveBattle();
    }

    /// <summary>Books the cards as soon as they are shown, because the player may close the game beside them.</summary>
    void GrantFirstDeck()
    {
        _ = Player.Current.Card.UpgradeCardTutoAsync(0);
        var cards = Helper.getCfg<CardCfgs>(AssetRoot);
        _tutoRwdPanel.IsActive = true;
        _tutoRwdNum.Text = $"{InitData.Rewards.Count}";
        foreach (int cardId in InitData.Rewards)
            this.Instantiate<CardNormalItem>(_content.Object).Display(cardId, cards[cardId]!.Skins[0]);
    }
}
