using Script.UI.CardBattle.Renderers;

namespace Kelvarin.Game;

/// <summary>Offers to skip a tutorial battle, which then counts as won.</summary>
public sealed partial class TutorialSkipPanel : AssetRootWidget
{
    [Stored] Button _skipBtn, _cancelBtn, _confirmBtn;
    [Stored] SceneObject _popup;

    /// <summary>Created on first use, and destroyed with the scene.</summary>
    public static TutorialSkipPanel Instance => CanvasHelper.Popup<TutorialSkipPanel>();

    public static void HideIfShown() => CanvasHelper.Existing<TutorialSkipPanel>()?.Hide();

    protected override void OnCreate()
    {
        _skipBtn.Clicked.Add(Ask);
        _cancelBtn.Clicked.Add(() => _popup.IsActive = false);
        _confirmBtn.Clicked.Add(Skip);
    }

    void Ask()
    {
        Object.MoveToFront();
        _popup.IsActive = true;
    }

    void Skip()
    {
        _popup.IsActive = false;
        var agent = CardBattleManager.Agent;
        // Straight to the rules, because a filter of the tutorial may be holding operations back. So the referee must be stopped too.
        agent.Server.GameOver(agent.GetEnemy(agent.ViewTargetId).PlayerId, EndReason.Skipped);
        agent.Stop();
    }
}
