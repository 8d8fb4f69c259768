using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Game;

/// <summary>
/// The player's seat in a lesson. Its agent, <see cref="GuidedAgent"/>, starts the lesson's guide, names the player's cards as its targets,
/// and tells it when an event that it waits for has been played.
/// </summary>
public sealed class TutorialAgent(BattleInitData setup)
    : ComputerSeat(host => new GuidedAgent(Player.Current.PlayerId, setup, host))
{
    /// <summary>The kind of event that a guide is waiting for.</summary>
    public static WaitingOpType WaitOpType { get => _waitOpType.Value; set => _waitOpType.Value = value; }
    static readonly WorldLocal<WaitingOpType> _waitOpType = new();

    /// <summary>The seat signals it once for each event of <see cref="WaitOpType"/> that has been played.</summary>
    public static AsyncCompletedWaiter? CardOpWaiter { get => _cardOpWaiter.Value; set => _cardOpWaiter.Value = value; }
    static readonly WorldLocal<AsyncCompletedWaiter?> _cardOpWaiter = new();

    protected override BattleOverPanel GetOverPanel(BoardRenderer board)
    {
        // A skipped battle ends in the middle of its guide, which would lie over the end panel.
        GuideManager.StopCurrent();
        TutorialSkipPanel.HideIfShown();
        return board.TutorialOverAnim;
    }

    static bool IsAwaited(IRenderable played) => WaitOpType switch
    {
        WaitingOpType.DrawCard => played is RenderDrawCard,
        WaitingOpType.PlayCard => played is RenderPlayCard,
        WaitingOpType.UseSkill => played is RenderUseSkill,
        WaitingOpType.PassiveSkill => played is RenderTriggerPassiveSkill,
        WaitingOpType.CardDeath => played is RenderCardDeath,
        WaitingOpType.TurnStart => played is RenderTurnStart,
        WaitingOpType.PropertyModify => played is RenderPropertyModify,
        _ => false,
    };

    sealed class GuidedAgent(long playerId, BattleInitData setup, BattleHost host) : LessonAgent(playerId, setup, host)
    {
        /// <summary>The last event that was completed. The screen may report one again, or too late.</summary>
        IRenderable? _completed;

        static BattleRenderer Screen => CardBattleManager.Current.BattleRenderer;

        public override void Start()
        {
            base.Start();
            if (InitData.Id <= Guides.Count) GuideManager.CheckGuide([Guides[InitData.Id - 1]]);
        }

        public override void OnRenderComplete(IRenderable played)
        {
            base.OnRenderComplete(played);
            if (played == _completed || played != Screen.RenderAction) return;
            _completed = played;
            RefreshTargets(played);
            if (IsAwaited(played)) CardOpWaiter?.Signal();
        }

        void RefreshTargets(IRenderable played)
        {
            var hands = Screen.ViewTarget.Hands;
            switch (played)
            {
                case RenderTurnStart:
                    foreach (var card in hands) GuideManager.RegisterFocus(card);
                    break;
                case RenderDrawCard draw when draw.PlayerId == ViewTargetId:
                    foreach (int skinId in draw.Cards)
                        if (hands.FirstOrDefault(card => card.SkinId == skinId) is { } drawn) GuideManager.RegisterFocus(drawn);
                    break;
                case RenderPlayCard play when play.PlayerId == ViewTargetId:
                    GuideManager.RemoveFocus(Host.Tables.CardOfSkin(play.SkinId).Name);
                    foreach (var card in hands) GuideManager.RegisterFocus(card);
                    RegisterParts(Screen.BoardRenderer.FirstOrDefault(field => field.Card?.SkinId == play.SkinId)?.Card);
                    break;
                case RenderCardDeath death when death.Card.Fighter.PlayerId == ViewTargetId:
                    ForgetCard(death.Card.Cfg.Name);
                    break;
            }
        }

        static void RegisterParts(FieldCardRenderer? view)
        {
            foreach (var part in view?.Object.GetAllInChildren<CardFocusAble>() ?? [])
            {
                part.Initailize();
                GuideManager.RegisterFocus(part);
            }
        }

        static void ForgetCard(string cardName)
        {
            foreach (string target in GuideManager.Focus.Keys.Where(name => name.Split(CardFocusAble.Separator)[0] == cardName).ToList())
                GuideManager.RemoveFocus(target);
        }
    }
}
