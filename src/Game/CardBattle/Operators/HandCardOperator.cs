namespace Kelvarin.Game;

/// <summary>Moves a card of the hand: a press lifts it and shows its details, and a drag hands it to the <see cref="DragItem"/>.</summary>
public sealed partial class HandCardOperator : Operator, IPointerDown, IPointerUp, IBeginDrag, IDrag, IEndDrag
{
    public enum CardState { OnDrag, OnClick, Free }

    const float _slideUpDuration = 0.3f;
    const float LiftedY = 100;

    Tween _move, _turn, _resize;
    Vector2 _place;
    CardState _cardState = CardState.Free;
    bool _wasPressed;

    public HandCardRenderer CardRenderer => field ??= Get<HandCardRenderer>()!;

    static DragItem DragItem => Manager.BattleRenderer.BoardRenderer.DragAgent;

    static ViewCardPanel Details => Manager.BattleRenderer.ViewCard;

    /// <summary>Gives the card its place, tilt and size in the fan.</summary>
    public void MoveTo(Vector2 place, float angle, float scale)
    {
        _place = place;
        _turn.Kill();
        _turn = Transform.RotateTo(new Vector3(0, 0, angle), _slideUpDuration).Ease(Ease.OutQuint);
        _resize.Kill();
        _resize = Transform.ScaleTo(scale, _slideUpDuration).Ease(Ease.OutQuint);
        if (_cardState == CardState.OnClick) Lift();
        else Slide(place);
    }

    public void SkipMove()
    {
        _move.Complete();
        _turn.Complete();
        _resize.Complete();
    }

    public void OnPointerDown(PointerEvent e)
    {
        _cardState = CardState.OnClick;
        Lift();
        if (!_wasPressed) AudioManager.PlayNoWait(AudioChannelType.Foreground, Manager.CardBatCfg.ClickCardAudio);
        _wasPressed = true;
    }

    public void OnPointerUp(PointerEvent e) => Release();

    void IBeginDrag.OnBeginDrag(PointerEvent e)
    {
        if (!CanOperate || _cardState != CardState.OnClick) return;
        Release();
        CanvasGroup!.Alpha = 0;
        DragItem.Refresh(this);
        _cardState = CardState.OnDrag;
        // A quick flick enters its position before it is known to be a drag.
        e.Entered?.GetInParents<FieldOperator>()?.OnPointerEnter(e);
    }

    void IDrag.OnDrag(PointerEvent e)
    {
        if (_cardState == CardState.OnDrag) DragItem.Follow(e.Position);
    }

    void IEndDrag.OnEndDrag(PointerEvent e)
    {
        if (e.IsCancelled) ForceClose();
        else if (EndDrag()) DragItem.Drop();
    }

    public override void ForceClose()
    {
        Release();
        if (EndDrag()) DragItem.Cancel();
    }

    void Lift() => Slide(_place with { Y = LiftedY }).OnComplete(() => Details.Display(CardRenderer));

    void Release()
    {
        if (_cardState != CardState.OnClick) return;
        _cardState = CardState.Free;
        Slide(_place);
        Details.Hide();
    }

    /// <summary>Returns false if the card wasn't being dragged.</summary>
    bool EndDrag()
    {
        if (_cardState != CardState.OnDrag) return false;
        _cardState = CardState.Free;
        CanvasGroup!.Alpha = 1;
        return true;
    }

    Tween Slide(Vector2 to)
    {
        _move.Kill();
        return _move = Transform.MoveLocalTo(new(to, 0), _slideUpDuration).Ease(Ease.OutQuint);
    }
}
