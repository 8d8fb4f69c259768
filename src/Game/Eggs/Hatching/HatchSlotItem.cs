using NetMsg.Hatch;

namespace Kelvarin.Game;

/// <summary>
/// A slot of a hatching egg, into which another egg can be sacrificed. Its cover stays closed if the egg has fewer slots.
/// </summary>
public partial class HatchSlotItem : AssetNodeWidget
{
    /// <summary>How far each half of the cover slides.</summary>
    [Stored] float SlottingPosY;
    [Stored] float SlottingTime, IconScaleTime, _flashTime;
    [Stored] SceneObject _animationObj;
    [Stored] RectTransform _upRectTrans, _downRectTrans;
    [Stored] Button _slotButton;
    [Stored] Image _slotIconImg, _flashImage;

    /// <summary>The plus sign of an empty slot.</summary>
    [Stored] SceneObject _emptyMark;

    Tween _flashTweener, _slottingTween;
    int _index;

    protected override void OnCreate() => _slotButton.Clicked.Add(() => HatchManager.Instace?.EggPanel.Display(_index));

    protected override void OnDisable() => RefreshOpenState(false);

    /// <summary>Opens the cover on the slot.</summary>
    public void Refresh(int index, HatchEggInfo egg)
    {
        _index = index;
        RefreshOpenState(false);
        RefreshSlot(index, egg);
        SlottingAnimStart();
    }

    public void RefreshSlot(int index, HatchEggInfo egg)
    {
        int victim = egg.Sacrifices[index];
        bool isEmpty = victim == 0;
        _slotIconImg.Sprite = isEmpty
            ? EggPlates.LoadSlot(egg.Slot[index], egg.Analyzed, AssetRoot)
            : Helper.getCfg<EggCfgs>(AssetRoot)[victim]!.Icon.LoadSprite(AssetRoot);
        _slotIconImg.Object.Rect!.SizeDelta = isEmpty ? new(132, 56) : new(132, 144);
        _slotIconImg.Object.Rect.AnchoredPosition = isEmpty ? new(0, -36) : default;
        _slotButton.Interactable = _emptyMark.IsActive = isEmpty;
        _slotButton.Object.IsActive = true;
        if (isEmpty) StartSlotFlash();
        else StopSlotFlash();
    }

    /// <summary>Shows the slot without its cover, or only the closed cover.</summary>
    public void RefreshOpenState(bool show)
    {
        _slottingTween.Kill();
        _upRectTrans.AnchoredPosition = _downRectTrans.AnchoredPosition = default;
        (_slotButton.Object.IsActive, _animationObj.IsActive) = (show, !show);
        if (!show) StopSlotFlash();
    }

    public void StartSlotFlash()
    {
        StopSlotFlash();
        _flashImage.Color = _flashImage.Color with { A = 0 };
        _flashImage.Object.IsActive = true;
        _flashTweener = _flashImage.FadeTo(0.8f, _flashTime).BackAndForth();
    }

    public void StopSlotFlash()
    {
        _flashTweener.Kill();
        _flashImage.Object.IsActive = false;
    }

    public void SlottingAnimStart()
    {
        _slotIconImg.Transform.LocalScale = new(0.6f);
        _slottingTween = this.Sequence()
            .Append(_upRectTrans.MoveYTo(SlottingPosY, SlottingTime))
            .Join(_downRectTrans.MoveYTo(-SlottingPosY, SlottingTime))
            .OnComplete(SlottingAnimStop);
    }

    public void SlottingAnimStop()
    {
        RefreshOpenState(true);
        _slotIconImg.Transform.ScaleTo(1, IconScaleTime).Ease(Ease.OutBack);
    }
}
