using NetMsg.Map;

namespace Kelvarin.Game;

/// <summary>A fighter's slot on the map. A tap opens the selection for it.</summary>
public sealed partial class FighterShowItem : Component
{
    const float CentreScale = 1.2f;

    [Stored] FighterHealth _health;
    [Stored] Image _bodyImg, _ring;
    [Stored] Sprite _centreRing;
    [Stored] Color _centreColor;
    [Stored] Label _level, _descText;

    /// <summary>Shown in an empty slot.</summary>
    [Stored] SceneObject _addArroow;

    SceneObject _dragonObj = null!;
    MapManager _mapManager = null!;
    int _index;

    public void Initialize(MapManager window, int slot)
    {
        (_mapManager, _index) = (window, slot);
        _dragonObj = _bodyImg.Object.Parent!;
        Object.Name = $"fighter{slot}";
        if (slot == (int)FighterPos.Centre)
        {
            _ring.Sprite = _centreRing;
            _descText.Color = _centreColor;
            _ring.Object.Parent!.Transform.LocalScale = new(CentreScale);
        }
        Object.Require<Button>().Clicked.Add(() => window.FighterSelectPanel.Display(slot));
    }

    public void Refresh()
    {
        var dragon = Player.Current.Map.GetFighter(_index);
        _dragonObj.IsActive = dragon is not null;
        _addArroow.IsActive = dragon is null;
        _descText.Text = _mapManager.MapCfg.FighterPosNames[_index];
        _health.Show(dragon);
        if (dragon is null) return;
        _level.Text = string.Format(_mapManager.StrCfg.Level, dragon.Level);
        _bodyImg.Sprite = _mapManager.GetDragonBodyImage(dragon.CfgId);
    }
}
