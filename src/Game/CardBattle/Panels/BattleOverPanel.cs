using NetMsg.Card;
using Script.UI.CardBattle.Agents;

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

    public virtual void Display(BattleResult result)
    {
        Show();
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Manager.CardBatCfg.BattleEndAudio[result == BattleResult.Lost ? 1 : 0]);
        _portrait.Sprite = Manager.GetPortraitSprite(DynamicCaches.GetPlayerCache(Player.Current.PlayerId).Head);
        _reasonText.Text = Reason(CardBattleManager.Agent, result, Manager.StrCfg);
    }

    /// <summary>Called by the continue button, after the panel has been hidden.</summary>
    protected virtual void Continue() => LeaveBattle();

    /// <summary>Plays the result animation that the flag selects.</summary>
    protected void PlayResult(string flag, BattleResult result)
    {
        Animator.SetBool(flag, true);
        Animator.SetInt(_result, (int)result);
    }

    static string Reason(Agent agent, BattleResult result, StringCfg texts)
    {
        if (result == BattleResult.Tie) return texts.BattleEndByRounds;
        var loser = result == BattleResult.Lost ? agent.GetViewTarget() : agent.GetEnemy(agent.ViewTargetId);
        string who = result == BattleResult.Lost ? texts.BattleSelf : texts.BattleEnemy;
        int broken = loser.Crystals.Count(crystal => crystal.IsEmpty);
        if (broken >= agent.InitData.EmptyCrystalLimit) return string.Format(texts.BattleEndByCrystals, who, broken);
        if (!loser.IsAlive()) return string.Format(texts.BattleEndByCards, who);
        bool isOutOfRounds = agent.Server.Round - agent.InitData.Round >= agent.InitData.RoundLimit;
        return isOutOfRounds ? texts.BattleEndByRounds : string.Format(texts.BattleEndBySurrender, who);
    }
}
