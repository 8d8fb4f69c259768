/*
 * Keeps the pictures of message boxes as separate stored fields. Code picks a picture by field
 * instead of by index, so there is no order to keep in step with an enumeration, unlike the lists
 * in DragonShareCfg. The class has no logic of its own.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Pictures of message boxes.</summary>
public sealed partial class MsgboxCfg
{
    [Stored, Sprite] public string ChatBkgSprite = "";
    [Stored, Sprite] public string EggBkgSprite = "";
    [Stored, Sprite] public string EggFrameSprite = "";
    [Stored, Sprite] public string ArtCaution = "";
    [Stored, Sprite] public string ArtGain = "";
    [Stored, Sprite] public string ArtRwd = "";
    [Stored, Sprite] public string ArtGift = "";
    [Stored, Sprite] public string ArtBuy = "";
    [Stored, Sprite] public string ArtEquip = "";
    [Stored, Sprite] public string ArtSucc = "";
    [Stored, Sprite] public string ArtPower = "";
    [Stored, Sprite] public string ArtGold = "";
    [Stored, Sprite] public string ArtDiamond = "";
    [Stored, Sprite] public string ArtWin = "";
    [Stored, Sprite] public string ArtSend = "";
    [Stored, Sprite] public string ArtBeInvitedMatch = "";
    [Stored, Sprite] public string ArtInviteMatch = "";
    [Stored, Sprite] public string IconDiamond = "";
    [Stored, Sprite] public string IconGold = "";
    [Stored, Sprite] public string IconBattery = "";
    [Stored, Sprite] public string IconDragonBall = "";
    /// <summary>
    /// TableWalk and TableVisitor take a member's name from reflection, so they report this one
    /// with exactly this spelling.
    /// </summary>
    [Stored, Sprite] public string BtnRefuseprite = "";
}
