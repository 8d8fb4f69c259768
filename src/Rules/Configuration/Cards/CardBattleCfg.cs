/*
 * Holds what a battle shows, plays and pays out. The looks and sounds are plain stored fields,
 * while the two reward tables are read through methods. Duel coins are looked up by app level and
 * come back as a row with an entry for each result; a material is drawn at random from the row of
 * one result.
 */
using System.Numerics;
using Kelvarin.Data;
using NetMsg.Card;

namespace Kelvarin.Rules;

/// <summary>Looks, sounds and rewards of a battle.</summary>
public sealed partial class CardBattleCfg
{
    [Stored] public string[] OffensiveHands = [];
    [Stored] public string[] PickBtnBkgs = [];
    [Stored] public string RewardMessage = "";
    [Stored] public string ExtraRwdMessage = "";
    /// <summary>
    /// The outer index is the app level less 1, so level 1 reads row 0 and level 0 throws. Each
    /// inner array is handed out itself, so a caller that writes to it changes the table.
    /// </summary>
    [Stored] public int[][] _systemLvlReward = [];
    /// <summary>
    /// The outer index is the number of the BattleResult. Entries of a row are equally likely, so a
    /// row of 5, 5, 8 gives 5 two times in three; an empty row makes the draw throw.
    /// </summary>
    [Stored] public int[][] _materialRewards = [];
    [Stored] public string ApFilledImg = "";
    [Stored] public string ApLockedImg = "";
    [Stored] public string TurnOnImg = "";
    [Stored] public string TurnOffImg = "";
    [Stored] public string[] CardTypes = [];
    [Stored] public string[] SurrenderImgs = [];
    [Stored] public string[] RoundText = [];
    /// <summary>
    /// The ending Fmt makes FormatChecks expect exactly one value, {0}.
    /// </summary>
    [Stored] public string RoundCountFmt = "";
    [Stored] public Vector3[] RoundRotation = [];
    [Stored] public Color[] RoundColor = [];
    [Stored] public int RoundShineColorTime;
    [Stored] public int RoundShineTimes;
    [Stored] public int RoundCountDownTime;
    [Stored] public SkillEffect AdmissionEffect = new();
    [Stored] public SkillEffect DieEffect = new();
    [Stored] public SkillEffect BeAttackEffect = new();
    [Stored] public string AppearanceAudio = "";
    [Stored] public string[] FightAudio = [];
    [Stored] public string SelectCardAudio = "";
    [Stored] public string RoundBeginAudio = "";
    [Stored] public string RoundEndAudio = "";
    [Stored] public string DrawingAudio = "";
    [Stored] public string DrawPileOutAudio = "";
    [Stored] public string DrawPileInAudio = "";
    [Stored] public string ClickCardAudio = "";
    [Stored] public string[] BattleEndAudio = [];
    [Stored] public float SendEmojiInterval;
    [Stored] public float EmojiMoveDistance;
    [Stored] public float EmojiMoveDuration;
    [Stored] public float EmojiStayDuration;
    [Stored] public string[] EmojisPlayer = [];

    /// <summary>Duel coins for each battle result at that level of the duel app, from 1.</summary>
    public int[] GetSystemLvlReward(int appLevel) => _systemLvlReward[appLevel - 1];

    /// <summary>A material reward for that result, drawn anew at each call.</summary>
    public int GetMaterialReward(BattleResult result) => Random.Shared.GetItems(_materialRewards[(int)result], 1)[0];
}
