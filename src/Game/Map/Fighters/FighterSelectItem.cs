using NetMsg.Map;

namespace Kelvarin.Game;

/// <summary>A dragon in the fighter selection.</summary>
public sealed partial class FighterSelectItem : Selectable
{
    [Stored] Label _power, _name, _level;
    [Stored] Image _attr, _bodyImg;
    [Stored] FighterHealth _health;

    /// <summary>Marks the chosen dragon.</summary>
    [Stored] SceneObject _readyObj;
    [Stored] Button _retreat;

    FighterSelectPanel _selectPanel = null!;

    public int DragonId { get; private set; }

    public void Initialize(FighterSelectPanel panel)
    {
        _selectPanel = panel;
        _retreat.Clicked.Add(OnRetreatClick);
    }

    public void Display(int dragonId)
    {
        Object.IsActive = true;
        DragonId = dragonId;
        var (window, dragon) = (_selectPanel.MapManager, Player.Current.Dragons.GetDragon(dragonId)!);
        var kind = dragon.Cfg;
        _power.Text = $"{dragon.Attack}";
        _attr.Sprite = window.GetDragonAttrIcon(kind.AttrType);
        _bodyImg.Sprite = window.GetDragonBodyImage(kind.Id);
        _health.Show(dragon);
        _name.Text = dragon.DisplayName;
        _level.Text = string.Format(window.StrCfg.Level, dragon.Level);
        RefreshMutable();
    }

    /// <summary>Shows whether this dragon is chosen.</summary>
    public void RefreshMutable()
    {
        bool isChosen = DragonId == _selectPanel.CurrentPosDragonId;
        _readyObj.IsActive = isChosen;
        _retreat.Object.IsActive = isChosen && _selectPanel.PosIndex != (int)FighterPos.Centre;
    }

    public override void OnSelect(PointerEvent? e)
    {
        base.OnSelect(e);
        _selectPanel.PutOnFighter(this);
        RefreshMutable();
    }

    void OnRetreatClick()
    {
        _selectPanel.RetreatFighter();
        RefreshMutable();
    }
}
