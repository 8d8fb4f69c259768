using System.Numerics;
using Kelvarin.Data;
using NetMsg.Card;

namespace Kelvarin.Rules;

/// <summary>Looks, sounds and rewards of a battle.</summary>
public sealed partial class CardBattleCfg
{
    [Stored, Sprite] public string[] OffensiveHands = [];
    [Stored, Sprite] public string[] PickBtnBkgs = [];
    [Stored] public string RewardMessage = "";
    [Stored] public string ExtraRwdMessage = "";
    [Stored] public int[][] _systemLvlReward = [];
    [Stored] public int[][] _materialRewards = [];
    [Stored, Sprite] public string ApFilledImg = "";
    [Stored, Sprite] public string ApLockedImg = "";
    [Stored, Sprite] public string TurnOnImg = "";
    [Stored, Sprite] public string TurnOffImg = "";
    [Stored, Sprite] public string[] CardTypes = [];
    [Stored, Sprite] public string[] SurrenderImgs = [];
    [Stored] public string[] RoundText = [];
    [Stored] public string RoundCountFmt = "";
    [Stored] public Vector3[] RoundRotation = [];
    [Stored] public Color[] RoundColor = [];
    [Stored] public int RoundShineColorTime;
    [Stored] public int RoundShineTimes;
    [Stored] public int RoundCountDownTime;
    [Stored] public SkillEffect AdmissionEffect = new();
    [Stored] public SkillEffect DieEffect = new();
    [Stored] public SkillEffect BeAttackEffect = new();
    [Stored, Sound] public string AppearanceAudio = "";
    [Stored, Sound] public string[] FightAudio = [];
    [Stored, Sound] public string SelectCardAudio = "";
    [Stored, Sound] public string RoundBeginAudio = "";
    [Stored, Sound] public string RoundEndAudio = "";
    [Stored, Sound] public string DrawingAudio = "";
    [Stored, Sound] public string DrawPileOutAudio = "";
    [Stored, Sound] public string DrawPileInAudio = "";
    [Stored, Sound] public string ClickCardAudio = "";
    [Stored, Sound] public string[] BattleEndAudio = [];
    [Stored] public float SendEmojiInterval;
    [Stored] public float EmojiMoveDistance;
    [Stored] public float EmojiMoveDuration;
    [Stored] public float EmojiStayDuration;
    [Stored] public string[] EmojisPlayer = [];

    /// <summary>Duel coins for each battle result at that level of the duel app, from 1.</summary>
    public int[] GetSystemLvlReward(int appLevel) => _systemLvlReward[appLevel - 1];

    public int MaxMaterialReward => _materialRewards.Max(amounts => amounts.Max());

    /// <summary>A material reward for that result, drawn anew at each call.</summary>
    public int GetMaterialReward(BattleResult result) => Random.Shared.GetItems(_materialRewards[(int)result], 1)[0];
}
