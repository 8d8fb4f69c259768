/*
 * Books the result of a ranked match and picks the one animation that shows the change. Display
 * loads the ranked info, computes the rank before and after, draws the old one through SetInitDan,
 * and lets PrepareRise or PrepareFall set up the stars and name the trigger. The clips then call
 * SetNewSubDanName and SetNewDan, which swap in the new rank kept in _newDan.
 */
using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>
/// The end of a ranked match: shows the old rank and animates the change. The "sub" members show changes within a tier, and the others
/// a change of tier. The last star is the one that the clips animate; the layout puts it after the visible ones.
/// </summary>
public sealed partial class RankOverPanel : BattleOverPanel
{
    const string _kingUpStar = "KingUpStar", _kingDownStar = "KingDownStar", _normalUpStar = "NormalUpStar";
    const string _normalDownStar = "NormalDownStar", _upDan = "UpDan", _downDan = "DownDan";
    const string _upSubDan = "UpSubDan", _downSubDan = "DownSubDan", _rankTie = "RankTie";

    [Stored] Image[] _subStarIcons = [], _starIcons = [];
    [Stored] Image _subDanIcon, _danIcon, _grayDanIcon;
    [Stored] Label _subDanName, _subDanName1, _subDanName2, _danName;
    [Stored] SceneObject _kingStarNum;
    [Stored] Label _kingStarNum1, _kingStarNum2;

    /// <summary>The outlines behind the stars; the top tier has none.</summary>
    [Stored] SceneObject _subStarSockets, _starSockets;

    /// <summary>Moves the top tier's single star towards the middle.</summary>
    [Stored] float _kingStarShift = 140;
    [Stored] Label _scoreText;
    [Stored, Sound] string _upAudio = "", _downAudio = "";

    /// <summary>
    /// Null until Display has computed the new rank; a clip call before that changes nothing.
    /// </summary>
    Dan? _newDan;

    DuelDanCfgs DanCfgs => Helper.getCfg<DuelDanCfgs>(AssetRoot);

    public override async void Display(BattleResult result)
    {
        base.Display(result);
        var cards = Player.Current.Card;
        var info = await cards.GetRankedGameInfoAsync();
        // Copied before RankedGameEnd, because info.Score is read again below as the new score.
        // With 100 before and 120 after, the text gets 120 and 20.
        int oldScore = info.Score;
        cards.RankedGameEnd(result);
        // The panel may be destroyed during the await. The check stands after RankedGameEnd, so
        // the result is booked even then.
        if (IsDestroyed) return;
        var (oldDan, newDan) = (DanCfgs.CalculateDan(oldScore), DanCfgs.CalculateDan(info.Score));
        _newDan = newDan;
        SetInitDan(oldDan);
        _scoreText.Text = string.Format(Manager.StrCfg.BattleRankScore, info.Score, info.Score - oldScore);
        string trigger = _rankTie;
        if (oldDan.StarNum != newDan.StarNum && result != BattleResult.Tie)
            trigger = result == BattleResult.Win ? PrepareRise(oldDan, newDan) : PrepareFall(oldDan, newDan);
        Animator.SetTrigger(trigger);
        Animator.SetInt(_result, (int)result);
    }

    [ClipCall]
    public void SetNewSubDanName()
    {
        if (_newDan is { } dan) _subDanName.Text = NameOf(dan);
    }

    [ClipCall]
    public void SetNewDan()
    {
        if (_newDan is not { } dan) return;
        _danIcon.Sprite = _grayDanIcon.Sprite = IconOf(dan);
        _danName.Text = NameOf(dan);
        _danName.Color = ColorOf(dan);
        StyleStars(_starIcons, _starSockets, dan);
    }

    [ClipCall]
    void PlayRankUpAudio() => AudioManager.PlayNoWait(AudioChannelType.Foreground, _upAudio);

    [ClipCall]
    void PlayRankDownAudio() => AudioManager.PlayNoWait(AudioChannelType.Foreground, _downAudio);

    /// <summary>Returns the trigger of the animation.</summary>
    string PrepareRise(Dan oldDan, Dan newDan)
    {
        // The old tier decides here, so a rise into DuelKing plays the tier change, and a star
        // gained within it plays the king clip. The test for a full row further down must not see
        // the top tier, which counts its stars as a number.
        if (oldDan.Type == DanType.DuelKing)
        {
            _kingStarNum2.Text = $"{newDan.StarNum}";
            return _kingUpStar;
        }
        if (oldDan.Type < newDan.Type) return _upDan;
        if (oldDan.StarNum == _subStarIcons.Length)
        {
            _subDanName1.Text = DanCfgs[newDan.Type]!.DanName;
            _subDanName2.Text = newDan.RomanSuff;
            return _upSubDan;
        }
        // With three icons and one old star, icons 0 and 2 are now active, and the last one stands
        // as the second star.
        _subStarIcons[^1].Object.IsActive = true;
        return _normalUpStar;
    }

    /// <summary>Returns the trigger of the animation.</summary>
    string PrepareFall(Dan oldDan, Dan newDan)
    {
        // The mirror of PrepareRise: the new tier decides, so a fall out of DuelKing plays the
        // tier change.
        if (newDan.Type == DanType.DuelKing)
        {
            _kingStarNum2.Text = $"{newDan.StarNum}";
            return _kingDownStar;
        }
        if (newDan.Type < oldDan.Type) return _downDan;
        if (newDan.StarNum == _subStarIcons.Length)
        {
            foreach (var star in _subStarIcons) star.Object.IsActive = true;
            return _downSubDan;
        }
        if (oldDan.StarNum < _subStarIcons.Length)
        {
            // The star to be lost must be the last icon. With three icons and two old stars, icon
            // 1 goes off and icon 2 comes on, which still shows two.
            _subStarIcons[1].Object.IsActive = false;
            _subStarIcons[^1].Object.IsActive = true;
        }
        return _normalDownStar;
    }

    void SetInitDan(Dan dan)
    {
        bool isKing = dan.Type == DanType.DuelKing;
        _subDanIcon.Sprite = _danIcon.Sprite = _grayDanIcon.Sprite = IconOf(dan);
        _subDanName.Text = _danName.Text = NameOf(dan);
        _subDanName.Color = _subDanName1.Color = _subDanName2.Color = _danName.Color = ColorOf(dan);
        _kingStarNum.IsActive = isKing;
        _kingStarNum1.Text = $"{dan.StarNum}";
        StyleStars(_starIcons, _starSockets, dan);
        StyleStars(_subStarIcons, _subStarSockets, dan);
        // The top tier shows one star whatever its count, which stands in the number instead;
        // elsewhere two stars light icons 0 and 1.
        for (int i = 0; i < _subStarIcons.Length; i++) _subStarIcons[i].Object.IsActive = i < (isKing ? 1 : dan.StarNum);
    }

    void StyleStars(Image[] stars, SceneObject sockets, Dan dan)
    {
        bool isKing = dan.Type == DanType.DuelKing;
        var row = stars[0].Object.Parent!.Rect!;
        // The offset is set and not added, so a second call for the same row doesn't shift it
        // further.
        row.AnchoredPosition = row.AnchoredPosition with { X = isKing ? _kingStarShift : 0 };
        sockets.IsActive = !isKing;
        foreach (var star in stars) star.Sprite = StarOf(dan);
    }

    string NameOf(Dan dan) => DanCfgs[dan.Type]!.DanName + dan.RomanSuff;

    Sprite IconOf(Dan dan) => DanCfgs[dan.Type]!.DanIcon.LoadSprite(AssetRoot);

    Color ColorOf(Dan dan) => DanCfgs.NameColors[(int)DanCfgs[dan.Type]!.StarType];

    Sprite StarOf(Dan dan) => DanCfgs.StarIcons[(int)DanCfgs[dan.Type]!.StarType].LoadSprite(AssetRoot);
}
