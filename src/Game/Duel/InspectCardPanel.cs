namespace Kelvarin.Game;

/// <summary>Shows one card large over the gallery, until a tap.</summary>
[Child<RectTransform>(0)]
public sealed partial class InspectCardPanel : Widget, IPointerClick
{
    public void Display(int cardId, int skinId)
    {
        Show();
        var face = DuelManager.Current.LazyCardItem;
        face.Object.SetParent(Object.Child(0));
        face.Display(cardId, skinId);
    }

    public void OnPointerClick(PointerEvent e) => Hide();
}
