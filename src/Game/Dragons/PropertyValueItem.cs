namespace Kelvarin.Game;

/// <summary>A gain that rises from its parent's centre and then returns to its pool.</summary>
public sealed partial class PropertyValueItem : Widget, IRecyclable
{
    const float _aimTime = 1, _moveY = 200, StartAlpha = 0.3f;

    [Stored] Image _iconImg, _nameImg;
    [Stored] Label _valueText;

    FreeUsedList<PropertyValueItem> _freeList = null!;
    Lazy<DragonShareCfg> _dragonShareCfg = null!;
    CanvasGroup _canvasGroup = null!;
    Tween _moveTween, _fabeTween;

    protected override void OnCreate() => _canvasGroup = Object.Require<CanvasGroup>();

    public void Initialize(FreeUsedList<PropertyValueItem> freeList, Lazy<DragonShareCfg> cfg) =>
        (_freeList, _dragonShareCfg) = (freeList, cfg);

    public void Display(PropertyType type, string value)
    {
        Recycle();
        _iconImg.Sprite = _dragonShareCfg.Value.Numericals[(int)type].LoadSprite(AssetRoot);
        _nameImg.Sprite = _dragonShareCfg.Value.TextNumericals[(int)type].LoadSprite(AssetRoot);
        _valueText.Text = value;
        Show();
        // At an even pace, the next one doesn't catch up with it.
        _moveTween = Object.Rect!.MoveYTo(_moveY, _aimTime).Ease(Ease.Linear);
        _fabeTween = _canvasGroup.FadeTo(1, _aimTime).Ease(Ease.OutQuint).OnComplete(() => _freeList.Free(this));
    }

    public void Recycle()
    {
        Hide();
        _moveTween.Kill();
        _fabeTween.Kill();
        Object.Rect!.AnchoredPosition = default;
        _canvasGroup.Alpha = StartAlpha;
    }

    public void Dispose() => Object.Destroy();
}
