/*
 * Announces a turn and lets the caller wait until the banner is gone. Play fills in the texts,
 * takes the end-turn key away, starts the clip and returns the awaiter; the clip calls
 * OnAnimationEnd, which hides the banner, brings the key back and completes the wait.
 */
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Game;

/// <summary>The banner that announces each turn.</summary>
public sealed partial class RoundSwitchRenderer : Widget
{
    /// <summary>From this round on, the number is red and grows with every turn.</summary>
    const int _roundCautionNum = 25;
    const int CautionGrowth = 2;

    [Stored] Label _roundText, _roundNum, _roundHint;

    /// <summary>The end-turn key, which the banner would cover.</summary>
    [Stored] SceneObject _turnBtn;
    [Stored] Color _cautionColor = new(1, 0, 0);

    readonly ActionAwaiter _awaiter = new();

    public ActionAwaiter Play(RenderTurnStart turnStart)
    {
        var manager = CardBattleManager.Current;
        bool isViewersTurn = turnStart.PlayerId == CardBattleManager.Agent.ViewTargetId;
        Show();
        _roundHint.Text = turnStart.Round == Server.NoAttackRound ? manager.StrCfg.BattleNoAttackRound : "";
        if (turnStart.Round >= _roundCautionNum)
        {
            var setup = CardBattleManager.Agent.InitData;
            _roundNum.Color = _cautionColor;
            // Added to the current size and not set back here, so the first call from round 25 on
            // shows the number 2 larger and the second 4 larger.
            _roundNum.FontSize += CautionGrowth;
            _roundHint.Text = string.Format(manager.StrCfg.BattleLastRound, setup.Round + setup.RoundLimit);
        }
        _roundHint.Object.IsActive = _roundHint.Text != "";
        _roundNum.Text = string.Format(manager.CardBatCfg.RoundCountFmt, turnStart.Round);
        _roundText.Text = manager.CardBatCfg.RoundText[isViewersTurn ? 0 : 1];
        _turnBtn.IsActive = false;
        Get<Animator>()!.SetTrigger(isViewersTurn ? "PlayerTurn" : "EnemyTurn");
        return _awaiter;
    }

    [ClipCall]
    public void OnAnimationEnd()
    {
        Hide();
        _turnBtn.IsActive = true;
        // Comes last, so whoever waits goes on with the banner hidden and the key visible.
        _awaiter.Invoke();
    }
}
