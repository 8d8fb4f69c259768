namespace Kelvarin.Game;

public enum ApItemStatus { Empty, Filled, Locked }

/// <summary>One action point of the bar.</summary>
public sealed partial class ApItemRenderer : AssetNodeWidget
{
    const float _gainEffectDuration = 1;

    [Stored] SceneObject _gainEffect;
    [Stored] Image _frontImage;
    [Stored] FrameAnimation _fillAnimation, _emptyAnimation;

    ApItemStatus _itemStatus = ApItemStatus.Locked;

    public ApItemStatus ItemStatus
    {
        get => _itemStatus;
        set
        {
            if (value == _itemStatus) return;
            _itemStatus = value;
            _frontImage.Object.IsActive = value != ApItemStatus.Locked;
            if (value == ApItemStatus.Locked) return;
            var cfg = CardBattleManager.Current.CardBatCfg;
            _frontImage.Sprite = (value == ApItemStatus.Filled ? cfg.ApFilledImg : cfg.ApLockedImg).LoadSprite(AssetRoot);
        }
    }

    /// <summary>Shows that this point has just been unlocked.</summary>
    public async CoroutineTask Active()
    {
        _gainEffect.IsActive = true;
        await this.Delay(_gainEffectDuration);
        _gainEffect.IsActive = false;
    }

    public void BeFill(AsyncCompletedWaiter waiter) => Animate(_fillAnimation, ApItemStatus.Filled, waiter);

    public void BeEmpty(AsyncCompletedWaiter waiter) => Animate(_emptyAnimation, ApItemStatus.Empty, waiter);

    void Animate(FrameAnimation animation, ApItemStatus result, AsyncCompletedWaiter waiter)
    {
        // The animation draws the gem, over the empty socket.
        ItemStatus = ApItemStatus.Empty;
        animation.Object.IsActive = true;
        animation.Play(() =>
        {
            ItemStatus = result;
            animation.Object.IsActive = false;
            waiter.Signal();
        });
    }
}
