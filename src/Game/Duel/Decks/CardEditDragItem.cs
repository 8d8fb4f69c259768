namespace Kelvarin.Game;

/// <summary>The card that follows the finger in a deck editor.</summary>
public sealed partial class CardEditDragItem : CardFace
{
    static readonly WorldLocal<CardEditDragItem?> _instance = new();

    /// <summary>Created on first use, over everything else in the scene.</summary>
    public static CardEditDragItem Instance =>
        _instance.Value = _instance.Value.Live()
            ?? DuelManager.Current.Instantiate<CardEditDragItem>(CanvasHelper.Instanse!.DisplayArea.Object);

    public override IAssetRoot AssetRoot => AssetManager.Anchor;

    public static void HideIfShown() => _instance.Value.Live()?.Hide();

    public void Show(int cardId) => Draw(cardId, Player.Current.Card.GetCardSKin(cardId));

    public void UpdatePosition(PointerEvent eventData)
    {
        if (Object.Parent!.Rect!.TryGetWorld(eventData.Position, out var point)) Transform.Position = point;
    }
}
