using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The end of a normal match or a battle against the computer. It pays the reward if the match cost stamina.</summary>
public sealed partial class SportOverPanel : BattleOverPanel
{
    const string _isSportMatch = "IsSportMatch", _isNormalMatch = "IsNormalMatch";
    const float TextDuration = 0.5f;

    [Stored] Transform _rwdPanel;
    [Stored] SceneObject _unpaidHint;
    [Stored] Image _duelCoinIcon;
    [Stored] Label _rewardDesc, _duelCoinText, _extraRwdDesc, _materialText;

    public override void Display(BattleResult result)
    {
        base.Display(result);
        var cfg = Manager.CardBatCfg;
        int coin = cfg.GetSystemLvlReward(Player.Current.Card.AppLevel)[(int)result];
        if (coin == 0) return;
        // For a spectator, the flag is left over from an earlier match.
        bool hasPlayed = CardBattleManager.Seat!.IsPlayerAreViewTarget();
        if (!hasPlayed || !Player.Current.Card.MatchUsePower)
        {
            _unpaidHint.IsActive = hasPlayed;
            PlayResult(_isNormalMatch, result);
            return;
        }
        int material = cfg.GetMaterialReward(result);
        PlayResult(_isSportMatch, result);
        _rwdPanel.Object.IsActive = true;
        _duelCoinIcon.Sprite = Manager.MoneyCfg.DuelCoin.LoadSprite(AssetRoot);
        _rewardDesc.TypeTo(cfg.RewardMessage, TextDuration);
        _duelCoinText.TypeTo($"+{coin}", TextDuration, Scramble.Digits);
        _extraRwdDesc.TypeTo(cfg.ExtraRwdMessage, TextDuration);
        _materialText.TypeTo($"+{material}", TextDuration, Scramble.Digits);
        CardBattleManager.Seat!.OnReward(result, coin, material);
    }
}
