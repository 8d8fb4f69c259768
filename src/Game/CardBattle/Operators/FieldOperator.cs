namespace Kelvarin.Game;

/// <summary>Takes the taps on a board position and the cards dragged onto it.</summary>
public sealed partial class FieldOperator : Operator, IPointerEnter, IPointerExit, IPointerClick
{
    /// <summary>False while the position is locked.</summary>
    [Stored] public bool CanPlayCard = true;

    DragItem _dragItem = null!;
    bool _isHighlighted;

    public FieldRenderer Renderer { get; private set; } = null!;

    /// <summary>Whether a card is being dragged that may be dropped here: on a free position, or as a guard onto a guard.</summary>
    public bool CanDragIn =>
        CanOperate && CanPlayCard && _dragItem?.HandCard is { } dragged && Agent.IsViewTargetField(Renderer.Position)
        && (Renderer.Card is not { } card || (card.Cfg.Type == CardType.Guard && dragged.CardRenderer.Cfg.Type == CardType.Guard));

    public void Initialize(FieldRenderer renderer)
    {
        Renderer = renderer;
        CanPlayCard = true;
        _dragItem = Manager.BattleRenderer.BoardRenderer.DragAgent;
    }

    public void OnPointerEnter(PointerEvent e)
    {
        if (!CanDragIn) return;
        _isHighlighted = true;
        Renderer.ShowCanDragIn(true);
        _dragItem.InField(this);
    }

    public void OnPointerExit(PointerEvent e) => ClearHighlight();

    public void OnPointerClick(PointerEvent e) => Renderer?.OnClick();

    public void ClearHighlight()
    {
        if (!_isHighlighted) return;
        _isHighlighted = false;
        Renderer.ShowCanDragIn(false);
        _dragItem.OutField(this);
    }
}
