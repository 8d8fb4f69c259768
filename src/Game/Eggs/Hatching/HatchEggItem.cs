using NetMsg.Hatch;

namespace Kelvarin.Game;

/// <summary>A row of the <see cref="HatchEggPanel"/>.</summary>
public partial class HatchEggItem : AssetNodeWidget
{
    [Stored] Image _eggIconImg, _propertyIconImg;
    [Stored] Label _eggNameText, _eggDescribeText;
    [Stored] Button _rowBtn, _selectBtn;

    /// <summary>The rolling DNA that takes the place of an unidentified egg's slots.</summary>
    [Stored] SceneObject _dnaAimObj;
    [Stored] SceneObject _slotParent;
    [Stored] Image[] _slotImgs = [];

    HatchEggPanel _panel = null!;
    EggInfo _eggInfo = null!;

    public void Initialize(HatchEggPanel panel)
    {
        _panel = panel;
        _rowBtn.Clicked.Add(OnEggSelect);
        _selectBtn.Clicked.Add(OnEggSelect);
    }

    public void Display(EggInfo eggInfo)
    {
        _eggInfo = eggInfo;
        Object.Name = $"Victim{eggInfo.EggId}";
        var cfg = Helper.getCfg<EggCfgs>(AssetRoot)[eggInfo.CfgId]!;
        (_eggIconImg.Sprite, _propertyIconImg.Sprite) = (cfg.Icon.LoadSprite(AssetRoot), EggPlates.Load(cfg.EggType, AssetRoot));
        (_eggNameText.Text, _eggDescribeText.Text) = (cfg.Name, cfg.Describe);
        bool isUnknown = eggInfo.CfgId == EggCfgs.UndefinedCfgId;
        (_dnaAimObj.IsActive, _slotParent.IsActive) = (isUnknown, !isUnknown);
        EggPlates.ShowSlots(_slotImgs, eggInfo, AssetRoot);
    }

    public void OnEggSelect()
    {
        var (slot, victim) = (_panel.SlotIndex, _eggInfo);
        SimpleMsgBox.Instance.DisplayEgg(MsgBoxEggType.Sacrifice, _eggIconImg.Sprite!, Sacrifice);

        void Sacrifice() => HatchManager.Instace?.SacrificeEgg(slot, victim);
    }
}
