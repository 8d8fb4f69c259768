/*
 * Drives an animator that shows one result at a time. The ranked Play methods fill in the numbers
 * or star dots if the change has them, then go through PlayRanked, which activates the object and
 * sets the trigger and the result. The SetNew methods are there for the clips to swap in the
 * stored name or icon, and Rebind resets the animator and hides the object.
 */
using NetMsg.Card;
using Script.UI.CardBattle.Renderers;

namespace Kelvarin.Game;

/// <summary>
/// Plays one result animation on request, for templates that show a rank change without an end panel. No template and no code uses it.
/// </summary>
public sealed partial class BattleOverAnimController : Component
{
    [Stored] SceneObject[] _starDots = [];
    [Stored] Label _num1, _num2, _subDanName, _danName;
    [Stored] Image _danIcon;
    [Stored] string _newName = "决斗王";
    [Stored] Sprite? _newIcon;

    Animator Animator => Get<Animator>()!;

    public void HandleRendering(RenderGameOver over)
    {
        Object.IsActive = true;
        Animator.SetBool("IsSportMatch", true);
        Animator.SetInt("Result", (int)BattleResult.Win);
    }

    public void PlayRankTie() => PlayRanked("RankTie", BattleResult.Tie);

    public void PlayKingUpStar(int nowStar) => PlayKingStar(nowStar, nowStar + 1, BattleResult.Win);

    public void PlayKingDownStar(int nowStar) => PlayKingStar(nowStar, nowStar - 1, BattleResult.Lost);

    public void PlayRankUpStar(int nowStar) => PlayNormalStar(nowStar, BattleResult.Win);

    /// <summary>
    /// Passes the count after the loss, while PlayRankUpStar passes the count before the win: from
    /// 3 stars, a loss lights 2 dots and a win lights 3.
    /// </summary>
    public void PlayRankDownStar(int nowStar) => PlayNormalStar(nowStar - 1, BattleResult.Lost);

    public void PlayRankUpSubDan() => PlayRanked("SubDan", BattleResult.Win);

    public void PlayRankDownSubDan() => PlayRanked("SubDan", BattleResult.Lost);

    public void PlayRankUpDan() => PlayRanked("Dan", BattleResult.Win);

    public void PlayRankDownDan() => PlayRanked("Dan", BattleResult.Lost);

    [ClipCall(IsOptional = true)]
    public void SetNewSubDanName() => _subDanName.Text = _newName;

    [ClipCall(IsOptional = true)]
    public void SetNewDanName() => _danName.Text = _newName;

    [ClipCall(IsOptional = true)]
    public void SetNewDanIcon() => _danIcon.Sprite = _newIcon;

    public void Rebind()
    {
        Animator.Rebind();
        Object.IsActive = false;
    }

    void PlayKingStar(int before, int after, BattleResult result)
    {
        _num1.Text = $"{before}";
        _num2.Text = $"{after}";
        PlayRanked("KingStar", result);
    }

    void PlayNormalStar(int stars, BattleResult result)
    {
        // Dots from index stars on are switched off, so a count of 0 or less clears the row and
        // one above its length lights it all.
        for (int i = 0; i < _starDots.Length; i++) _starDots[i].IsActive = i < stars;
        PlayRanked("NormalStar", result);
    }

    void PlayRanked(string trigger, BattleResult result)
    {
        Object.IsActive = true;
        // HandleRendering sets this flag to true, so it has to be cleared for a ranked animation.
        Animator.SetBool("IsSportMatch", false);
        Animator.SetTrigger(trigger);
        Animator.SetInt("Result", (int)result);
    }
}
