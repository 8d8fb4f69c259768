namespace Kelvarin.Game;

/// <summary>The bar over everything: the phone's level, stamina, gold and diamonds.</summary>
public partial class FixedColumn : Widget, INotifierEventListener, IContentValidator
{
    const float _powerAll = 100;

    /// <summary>How far each half can move inwards: less than half the gap between the level and the balances.</summary>
    const float _disFactor = 100;

    [Stored] Label _level, _timeText, _recovreyText, _powerText, _goldText, _diamondText;
    [Stored] Image _powerImg;
    [Stored] RectTransform _leftPart, _rightPart;

    public NotifierEventType AttentionEvents =>
        NotifierEventType.UpdateSystemLevel | NotifierEventType.UpdateGold
        | NotifierEventType.UpdateDiamond | NotifierEventType.UpdateStamina;

    public IEnumerable<string> Validate()
    {
        if (_powerImg is { Type: not ImageType.Filled })
            yield return "the stamina bar would always look full: write Type=\"Filled\" on its image";
    }

    protected override void OnFirstFrame()
    {
        if (Player.Instance is not { } player) return;
        ShowLevel(player);
        ShowGold(player);
        ShowDiamond(player);
        ShowStamina(player);
        UpdateSystemBarDistance(player.Persistent.SystemBarSetting);
    }

    public void DispatchEvent(NotifierEvent e)
    {
        // A kicked player is gone while the page still stands.
        if (Player.Instance is not { } player) return;
        switch (e.Type)
        {
            case NotifierEventType.UpdateSystemLevel: ShowLevel(player); break;
            case NotifierEventType.UpdateGold: ShowGold(player); break;
            case NotifierEventType.UpdateDiamond: ShowDiamond(player); break;
            case NotifierEventType.UpdateStamina: ShowStamina(player); break;
        }
    }

    void ShowLevel(Player player) => _level.Text = $"{player.AppSets.SystemLevel}";
    void ShowGold(Player player) => _goldText.Text = $"{player.Gold}";
    void ShowDiamond(Player player) => _diamondText.Text = $"{player.Diamond}";

    void ShowStamina(Player player)
    {
        bool isEmpty = player.Stamina == 0;
        _timeText.Object.IsActive = _recovreyText.Object.IsActive = isEmpty;
        _powerImg.Object.IsActive = _powerText.Object.IsActive = !isEmpty;
        _powerText.Text = $"{player.Stamina}";
        _powerImg.FillAmount = Math.Min(player.Stamina / _powerAll, 1);
        if (!isEmpty) return;
        var cfg = Helper.getCfg<PlayerCfg>(AssetRoot);
        (_timeText.Text, _recovreyText.Text) = ("", string.Format(cfg.StaminaRecoveryFmt, cfg.StaminaRecoveryValue));
    }

    /// <summary>For screens with round corners or a camera in them: 1 is all the way out, 0 nearest to the middle.</summary>
    public void UpdateSystemBarDistance(float distance)
    {
        _leftPart.AnchoredPosition = new((1 - distance) * _disFactor, 0);
        _rightPart.AnchoredPosition = new((distance - 1) * _disFactor, 0);
    }
}
