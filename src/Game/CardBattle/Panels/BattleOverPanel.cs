/*
 * Shows the outcome of a battle and leads out of it. The Display that takes the event turns it
 * into a result, calls the virtual Display, which subclasses extend with their own animation, and
 * then adds the reason. The continue button hides the panel, which resets the animator, and then
 * calls Continue, which leaves the battle unless a subclass overrides it.
 */
using NetMsg.Card;
using Script.UI.CardBattle.Renderers;

namespace Kelvarin.Game;

/// <summary>What all end panels share: the result with its reason, the player's portrait, and the way out of the battle.</summary>
public abstract partial class BattleOverPanel : Widget, IKeyLayer
{
    protected const string _result = "Result", _normal = "Normal";

    [Stored] public Image _portrait;
    [Stored] Label _reasonText;
    [Stored] Button _continueBtn;

    protected Animator Animator => Get<Animator>()!;

    protected static CardBattleManager Manager => CardBattleManager.Current;

    /// <summary>Returns to the duel app.</summary>
    public static void LeaveBattle() => LoadScene.Load(LoadScene.Duel);

    protected override void OnCreate() => _continueBtn.Clicked.Add(() =>
    {
        Hide();
        Continue();
    });

    public override void Hide()
    {
        Animator.Rebind();
        base.Hide();
    }

    public void Display(RenderGameOver over)
    {
        // If an override awaits something, it returns at that point, so the reason is written
        // while the rest is still loading.
        Display(CardBattleManager.Agent.GetResult(over));
        _reasonText.Text = Reason(over);
    }

    public virtual void Display(BattleResult result)
    {
        Show();
        // Index 1 is the sound of a loss; a win and a tie share index 0.
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Manager.CardBatCfg.BattleEndAudio[result == BattleResult.Lost ? 1 : 0]);
        _portrait.Sprite = Manager.GetPortraitSprite(DynamicCaches.GetPlayerCache(Player.Current.PlayerId).Head);
    }

    /// <summary>Called by the continue button, after the panel has been hidden.</summary>
    protected virtual void Continue() => LeaveBattle();

    /// <summary>Plays the result animation that the flag selects.</summary>
    protected void PlayResult(string flag, BattleResult result)
    {
        Animator.SetBool(flag, true);
        Animator.SetInt(_result, (int)result);
    }

    static string Reason(RenderGameOver over)
    {
        var (agent, texts) = (CardBattleManager.Agent, Manager.StrCfg);
        // The loser is named from the viewer's side. Crystals also passes the number of the
        // loser's empty crystals, and reasons without a case of their own get the text about
        // rounds.
        string loser = over.LosterId == agent.ViewTargetId ? texts.BattleSelf : texts.BattleEnemy;
        return over.Reason switch
        {
            EndReason.Crystals => string.Format(texts.BattleEndByCrystals, loser,
                agent.Server.Fighters[over.LosterId].Crystals.Count(crystal => crystal.IsEmpty)),
            EndReason.Cards => string.Format(texts.BattleEndByCards, loser),
            EndReason.Surrender => string.Format(texts.BattleEndBySurrender, loser),
            EndReason.Left => string.Format(texts.BattleEndByLeaving, loser),
            EndReason.Skipped => texts.BattleEndBySkipping,
            _ => texts.BattleEndByRounds,
        };
    }
}
