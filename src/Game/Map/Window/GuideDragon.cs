using NetMsg.Map;

namespace Kelvarin.Game;

/// <summary>The tutorial's monster. When a guide shows it, nothing else stays on the map; a tap opens the fight with it.</summary>
public sealed partial class GuideDragon : AssetNodeWidget
{
    int _monsterId;

    protected override void OnCreate() => Object.Require<Button>().Clicked.Add(OnClick);

    protected override void OnEnable()
    {
        if (MapManager.Instance is not { } window) return;
        _monsterId = window.MapCfg.GuideMonsterId;
        var image = Object.Require<Image>();
        image.Sprite = window.GetMonsterDragonMapImage(_monsterId);
        image.IsEnabled = true;
        window.TopTitleArea.Object.IsActive = false;
        window.Bridge.HideMonsters();
        window.Hide();
    }

    void OnClick()
    {
        Object.IsActive = false;
        var (dragons, map) = (Player.Current.Dragons, Player.Current.Map);
        // The guide comes back after a defeat, which leaves next to no health.
        dragons.UpdateHealthByRatio(map.Info!.Fighters[(int)FighterPos.Centre], 1);
        map.BeginFight(new TargetInfo(_monsterId, 0, 0, TargetReward.None));
    }
}
