using NetMsg.CardBattle;

namespace Kelvarin.Game;

/// <summary>The hand card under the pointer while it is dragged, and the marks on the positions that would take it.</summary>
public sealed partial class DragItem : Widget
{
    [Stored] Image _image;

    /// <summary>One for each of the viewer's positions.</summary>
    [Stored] SceneObject[] _hints = [];

    FieldOperator? _field;

    /// <summary>The card being dragged, or null.</summary>
    public HandCardOperator? HandCard { get; private set; }

    public void Refresh(HandCardOperator handCard)
    {
        Show();
        HandCard = handCard;
        _image.Sprite = handCard.CardRenderer.SkinCfg.BoardIcon.LoadSprite(AssetRoot);
        _image.Transform.Position = handCard.Transform.Position;
        RefreshHints();
    }

    public void Follow(Vector2 screenPoint)
    {
        if (Object.Rect!.TryGetWorld(screenPoint, out var point)) _image.Transform.Position = point;
        RefreshHints();
    }

    public void InField(FieldOperator field) => _field = field;

    public void OutField(FieldOperator field)
    {
        if (_field == field) _field = null;
    }

    /// <summary>Ends the drag and plays the card on the position under the pointer, if there is one.</summary>
    public void Drop()
    {
        var (card, field) = (HandCard, _field);
        Cancel();
        if (field is not null && card is { CanOperate: true }) Play(card.CardRenderer, field.Renderer.Position);
    }

    /// <summary>Ends the drag without playing the card.</summary>
    public void Cancel()
    {
        Hide();
        _field?.ClearHighlight();
        (_field, HandCard) = (null, null);
    }

    static void Play(HandCardRenderer card, int position)
    {
        var agent = CardBattleManager.Agent;
        var texts = CardBattleManager.Current.StrCfg;
        var fighter = agent.GetViewTarget();
        // A card that was played a moment ago stays in the fan until its event is shown.
        if (!Operator.IsViewersTurn || !fighter.Hands.Contains(card.SkinId)) return;
        if (fighter.Stamina < card.Cfg.Price) FlyTip.Refuse(texts.NeedMoreCurrency);
        else if (!agent.Server.Board.IsCanPutCardTo(position, card.SkinId)) FlyTip.Refuse(texts.BattleCannotPlace);
        else agent.Handle(new PlayCard(Player.Current.PlayerId, card.SkinId, position));
    }

    void RefreshHints()
    {
        var board = CardBattleManager.Current.BattleRenderer.BoardRenderer;
        var positions = CardBattleManager.Agent.GetViewTarget().GetPositions();
        for (int i = 0; i < _hints.Length; i++)
        {
            var field = board[positions[i]];
            _hints[i].IsActive = field.Operator != _field && field.Operator.CanDragIn;
            _hints[i].Transform.Position = field.Transform.Position;
        }
    }
}
